import QtQuick
import Tandri

// One row of a list: a view before the texts, title, subtitle, a view after them, and one below. With
// `tappable` the whole row is a button and ends in a chevron, unless it has a trailing view of its own.
Item {
    id: root

    property string title
    property string spoken: root.title // what a screen reader calls it
    property string subtitle
    property int titleMaxLines: 0 // 0: as many as it needs
    property int subtitleMaxLines: 0
    property Item leading
    property Item trailing
    property Item footer
    property bool tappable: false
    property bool selected: false
    property alias unfolded: area.unfolded

    property bool chevron: tappable && !trailing
    property real titleSize: 15
    property int titleWeight: 600
    property real subtitleSize: 12.5
    property real gap: 12

    signal tap()

    readonly property TandriGroup group: parent ? parent.parent as TandriGroup : null // which has round corners
    property int joined: !group ? 0 : (Positioner.isFirstItem ? 0 : Qt.TopEdge) | (Positioner.isLastItem ? 0 : Qt.BottomEdge)
    property real radius: group ? group.innerRadius : 0

    width: parent?.width ?? implicitWidth
    implicitWidth: 28 + line.implicitWidth
    implicitHeight: 24 + line.height + (footer ? 12 + below.implicitHeight : 0)
    opacity: enabled ? 1 : 0.5

    CrispRectangle {
        anchors.fill: parent
        visible: root.selected
        radius: root.radius
        joined: root.joined
        color: Theme.palette.isNight ? Theme.palette.muted : Theme.palette.primarySoft
    }
    TapArea {
        id: area
        anchors.fill: parent
        visible: root.tappable
        radius: root.radius
        joined: root.joined
        text: root.spoken
        Accessible.description: root.subtitle
        Accessible.selectable: root.selected
        Accessible.selected: root.selected
        onClicked: root.tap()
        onDoubleClicked: {} // works once: the second click would take it back
    }
    Item {
        id: line

        x: 16
        y: 12
        width: root.width - 28
        implicitWidth: texts.x + texts.implicitWidth + (end.implicitWidth ? 8 + end.implicitWidth : 0)
        height: Math.ceil(Math.max(38, start.height, texts.height, end.height)) // hairlines stand on whole pixels

        Slot {
            id: start
            anchors.verticalCenter: parent.verticalCenter
            item: root.leading
        }
        Column {
            id: texts
            x: root.leading ? start.width + root.gap : 0
            width: line.width - x - (end.width ? end.width + 8 : 0)
            anchors.verticalCenter: parent.verticalCenter
            spacing: 2

            TandriText {
                id: title
                width: parent.width
                text: root.title
                size: root.titleSize
                weight: root.titleWeight
                lineFactor: 1.4
                maximumLineCount: root.titleMaxLines || 1000
                Accessible.ignored: root.tappable
            }
            TandriText {
                id: subtitle
                width: parent.width
                visible: text
                text: root.subtitle
                size: root.subtitleSize
                lineFactor: 1.45
                maximumLineCount: root.subtitleMaxLines || 1000
                color: Theme.palette.textMuted
                Accessible.ignored: root.tappable
            }
        }
        Slot {
            id: end

            readonly property real room: line.width - texts.x
            // Measured: a wrapping text that is new has no full width yet.
            function textsWidth(): real {
                return 1 + Math.max(Theme.textWidth(title.text, title.font), Theme.textWidth(subtitle.text, subtitle.font))
            }
            // More than half only where the texts need less.
            width: implicitWidth <= room / 2 ? implicitWidth
                : Math.min(implicitWidth, Math.max(room / 2, room - 8 - textsWidth()))
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            item: root.chevron ? arrow : root.trailing
            stretch: true
        }
        TandriIcon {
            id: arrow
            visible: root.chevron
            name: "chevron_right"
            size: 22
            color: Theme.palette.textMuted
        }
    }
    Slot {
        id: below
        x: 16
        y: line.y + line.height + 12
        width: line.width
        item: root.footer
        stretch: true
    }
}
