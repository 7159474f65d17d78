pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What stands above or behind the text of an entry that is read, see JournalFigure.
Item {
    id: root

    required property var row
    required property int index
    property rect place // of its line
    property Component mediaView
    property bool canTick: false

    readonly property bool isBehind: [JournalFigure.Milestone, JournalFigure.Divider, JournalFigure.Quote].includes(row.kind)

    readonly property real mediaHeight: attachment.count ? attachment.itemAt(0).implicitHeight : 0

    signal toggle()
    signal openLink()

    // For a Repeater: a Loader cannot make what knows its surroundings.
    function countOf(kind: int): int { return row.kind === kind ? 1 : 0 }

    x: place.x
    y: place.y
    z: isBehind ? -1 : 0
    width: place.width
    height: place.height

    Repeater {
        model: root.countOf(JournalFigure.Milestone)

        CrispRectangle {
            y: -11
            width: root.width
            height: root.height + 22
            radius: 14
            color: Theme.palette.tertiarySoft
            border.width: 0

            TandriIcon {
                x: 12 * Theme.textFactor
                y: 11 + (22 * Theme.textFactor - height) / 2
                name: "auto_awesome"
                size: 18 * Theme.textFactor
                color: Theme.palette.tertiary
            }
        }
    }
    Repeater {
        model: root.countOf(JournalFigure.Divider)

        TandriDivider { width: root.width }
    }
    Repeater {
        model: root.countOf(JournalFigure.Quote)

        CrispRectangle {
            readonly property int above: root.row.joined & Qt.TopEdge ? 0 : 8
            readonly property int below: root.row.joined & Qt.BottomEdge ? 0 : 8

            y: -above
            width: root.width
            height: above + root.height + below
            radius: 10
            joined: root.row.joined | Qt.LeftEdge
            color: Qt.alpha(Theme.palette.muted, Theme.palette.isNight ? 180 / 255 : 1)
            border.width: 0

            Rectangle {
                width: 3
                height: parent.height
                color: Theme.palette.secondary
            }
        }
    }
    Repeater {
        model: root.countOf(JournalFigure.CheckBox)

        Item {
            width: root.width
            height: root.height

            TapHandler { // on its words; a second tap opens the editor instead
                enabled: root.canTick
                onSingleTapped: alone.start()
                onDoubleTapped: alone.stop()
            }
            Timer {
                id: alone
                interval: Application.styleHints.mouseDoubleClickInterval
                onTriggered: root.toggle()
            }
            TapArea {
                x: -8
                y: (Math.round(30 * Theme.textFactor) - height) / 2
                width: 40 * Theme.textFactor
                height: width
                enabled: root.canTick
                radius: 12
                ringInset: 2
                role: Accessible.CheckBox
                text: root.row.text
                toggled: root.row.ticked
                onClicked: root.toggle()
                onDoubleClicked: {} // a second click is none of its own

                TandriIcon {
                    anchors.centerIn: parent
                    name: root.row.ticked ? "check_box" : "check_box_outline_blank"
                    filled: root.row.ticked
                    size: 22 * Theme.textFactor
                    color: root.row.ticked ? Theme.palette.secondary : Theme.palette.textMuted
                }
            }
        }
    }
    Repeater {
        id: attachment
        model: root.countOf(JournalFigure.Media) ? [root.row] : []
        delegate: root.mediaView
        onItemAdded: (index, item) => item.width = Qt.binding(() => root.parent?.width ?? 0) // its place follows from it
    }
    Repeater {
        model: root.countOf(JournalFigure.Link)

        TapArea { // for the keyboard: the mouse is answered by the text
            width: root.width
            height: root.height
            containmentMask: Item {}
            role: Accessible.Link
            text: root.row.text
            onClicked: root.openLink()
        }
    }
}
