import QtQuick
import Tandri

// A row that stands for one value of a group. Tab reaches the chosen one, the arrow keys choose another.
ChoiceTile {
    id: root

    property var value
    property var groupValue

    readonly property bool chosen: value === groupValue

    signal changed(var value)

    function group(): var {
        return Array.from(parent?.children ?? [])
            .filter(item => item instanceof TandriRadioListTile && item.enabled && item.visible)
    }
    function choose(step: int): bool {
        const tiles = group()
        const next = tiles[tiles.indexOf(root) + step]
        next?.forceActiveFocus(Qt.TabFocusReason)
        next?.clicked()
        return next !== undefined
    }

    role: Accessible.RadioButton
    toggled: chosen
    focusPolicy: (group().find(tile => tile.chosen) ?? group()[0]) === root ? Qt.StrongFocus : Qt.ClickFocus
    Keys.onUpPressed: event => event.accepted = choose(-1)
    Keys.onDownPressed: event => event.accepted = choose(1)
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
