pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Tiles for quick entries. An action is { label, subtitle, icon, tint, foreground }: the subtitle may be left
// out, the colours are those of the day.
GridLayout {
    id: root

    Layout.fillWidth: true

    property var actions: []

    signal chosen(index: int)

    readonly property real room: width / Math.max(1, Theme.textFactor)

    columns: room >= 460 ? 3 : room >= 240 ? 2 : 1
    rowSpacing: 10
    columnSpacing: 10

    Repeater {
        model: root.actions.length // a number: the tiles stay when only their texts change

        TandriSurface {
            id: tile

            required property int index
            readonly property var action: root.actions[index] ?? {}

            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.preferredWidth: 1
            implicitHeight: 22 + Math.max(box.height, texts.height)
            raised: true
            radius: 18

            TapArea {
                anchors.fill: parent
                radius: tile.radius
                text: tile.action.label ?? ""
                Accessible.description: tile.action.subtitle ?? ""
                onClicked: root.chosen(tile.index)
                onDoubleClicked: {} // records once
            }
            CrispRectangle {
                id: box
                x: 10
                anchors.verticalCenter: parent.verticalCenter
                width: 36
                height: 36
                radius: 11
                color: Theme.palette.adaptSurface(tile.action.tint ?? "#f3f5f0")

                TandriIcon {
                    anchors.centerIn: parent
                    name: tile.action.icon ?? ""
                    size: 19
                    color: Theme.palette.adaptForeground(tile.action.foreground ?? "#4d6b57")
                }
            }
            Column {
                id: texts
                x: 55
                width: tile.width - 65
                anchors.verticalCenter: parent.verticalCenter

                UnbrokenText {
                    width: parent.width
                    text: tile.action.label ?? ""
                    fullSize: 13.5
                    weight: 700
                    maximumLineCount: 2
                    Accessible.ignored: true
                }
                FittingText {
                    width: parent.width
                    visible: text
                    text: tile.action.subtitle ?? ""
                    size: 11
                    color: Theme.palette.textMuted
                    Accessible.ignored: true
                }
            }
        }
    }
}
