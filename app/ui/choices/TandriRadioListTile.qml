import QtQuick
import Tandri

// A row that stands for one value of a group. The arrow keys choose the one before or after it.
ChoiceTile {
    id: root

    property var value
    property var groupValue

    readonly property bool chosen: value === groupValue

    signal changed(var value)

    function choose(next: Item): bool {
        const tile = next as TandriRadioListTile
        if (tile?.parent !== parent || tile.groupValue !== groupValue)
            return false
        tile.forceActiveFocus(Qt.TabFocusReason)
        tile.clicked()
        return true
    }

    role: Accessible.RadioButton
    toggled: chosen
    Keys.onUpPressed: event => event.accepted = choose(nextItemInFocusChain(false))
    Keys.onDownPressed: event => event.accepted = choose(nextItemInFocusChain(true))
    onClicked: if (!chosen) changed(value)

    control: Item {
        implicitWidth: 28
        implicitHeight: 28
        opacity: root.enabled ? 1 : 0.5

        CrispRectangle {
            anchors.centerIn: parent
            width: 20
            height: 20
            radius: 10
            color: root.hovered ? Theme.palette.primarySoft : "transparent"
            border.width: 1.5
            border.color: Theme.palette.primary

            Rectangle {
                anchors.centerIn: parent
                width: 10
                height: 10
                radius: 5
                visible: root.chosen
                color: Theme.palette.primary
            }
            FocusRing {
                control: root
                anchors.margins: -4
                radius: 14
            }
        }
    }
}
