import QtQuick
import QtQuick.Layouts
import Tandri

// For whom an invitation is, how it stands, and until when.
Column {
    id: root

    required property var invite // familyInviteContent()

    spacing: 4

    RowLayout {
        width: parent.width
        spacing: 8

        TandriText {
            Layout.fillWidth: true
            text: root.invite.role ?? ""
            size: 15
            weight: 600
            Accessible.role: Accessible.Heading
        }
        FamilyInviteBadge {
            text: root.invite.status ?? ""
            waiting: root.invite.waiting ?? false
        }
    }
    TandriText {
        width: parent.width
        text: root.invite.details ?? ""
        size: 13
    }
    TandriText {
        width: parent.width
        visible: root.invite.care ?? false
        text: qsTr("邀请包含照护授权；照护数据的云同步尚未启用。")
        size: 12.5
        color: Theme.palette.textMuted
    }
    TandriText {
        width: parent.width
        text: root.invite.expiry ?? ""
        size: 12
        color: Theme.palette.textMuted
    }
}
