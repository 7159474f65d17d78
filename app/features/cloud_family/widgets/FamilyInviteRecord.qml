import QtQuick
import Tandri

// One invitation, in a card of its own.
Item {
    id: root

    required property var row // familyInviteContent()
    property bool revocable: false

    signal revoke()

    width: parent?.width ?? 0
    implicitHeight: card.implicitHeight + 12

    TandriGroup {
        id: card
        width: parent.width
        padding: 16
        bottomPadding: root.row.waiting ? 6 : 16
        divided: false

        InviteTexts {
            width: parent.width
            invite: root.row
        }
        TandriText {
            width: parent.width
            above: 2
            text: root.row.number
            size: 12
            color: Theme.palette.textMuted
        }
        Item {
            width: parent.width
            height: 12
            visible: root.row.waiting
        }
        TandriDivider {
            width: parent.width
            visible: root.row.waiting
        }
        TandriTextButton {
            x: -8
            width: Math.min(implicitWidth, parent.width)
            visible: root.row.waiting
            enabled: root.revocable
            icon.name: "link_off"
            text: qsTr("撤销邀请")
            Accessible.description: root.row.number
            onClicked: root.revoke()
        }
    }
}
