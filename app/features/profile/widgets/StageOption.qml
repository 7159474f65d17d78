import QtQuick
import QtQuick.Layouts
import Tandri

// One of the two stages in the sheet.
TapArea {
    id: root

    required property string label
    required property string features
    required property string illustration
    required property color accent
    required property color soft
    required property bool selected

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: 1 // both the same
    implicitHeight: column.height + 26
    radius: 22
    color: !Theme.palette.isNight || selected ? soft : Theme.palette.muted
    borderColor: selected ? accent : Theme.palette.isNight ? Theme.palette.border : "transparent"
    text: label
    Accessible.description: features
    Accessible.selectable: true
    Accessible.selected: selected

    Column {
        id: column
        x: 12
        y: 14
        width: parent.width - 24

        TandriNightArt {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(parent.width, 106)
            height: 88
            source: root.illustration
        }
        FittingText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: root.label
            size: 16
            weight: 700
            Accessible.ignored: true
        }
        TandriText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: root.features
            size: 12
            color: Theme.palette.textMuted
            Accessible.ignored: true
        }
    }
}
