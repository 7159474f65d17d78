import QtQuick
import QtQuick.Layouts
import Tandri

// Who has written something, and when.
RowLayout {
    id: root

    required property var row // { author, initial, date }
    property color tint: Theme.palette.secondarySoft
    property color foreground: Theme.palette.secondary
    property real side: 38

    Layout.fillWidth: true
    spacing: 10

    Rectangle {
        implicitWidth: root.side
        implicitHeight: root.side
        radius: root.side / 2
        color: root.tint
        clip: true

        CommunityText {
            anchors.centerIn: parent
            width: parent.width
            text: root.row.initial
            size: 0.42 * root.side / Theme.textFactor
            weight: 600
            maximumLineCount: 1
            elide: Text.ElideNone
            horizontalAlignment: Text.AlignHCenter
            color: root.foreground
            Accessible.ignored: true
        }
    }
    ColumnLayout {
        Layout.fillWidth: true
        spacing: 0

        CommunityText {
            Layout.fillWidth: true
            objectName: "beginning"
            text: root.row.author
            size: 14
            weight: 600
            lineFactor: 1.4
            maximumLineCount: 1
        }
        TandriText {
            Layout.fillWidth: true
            text: root.row.date
            size: 12
            color: Theme.palette.textMuted
        }
    }
}
