import QtQuick
import QtQuick.Layouts
import Tandri

// A large tile for a thumb: a symbol, what it stores and a few words about it.
TapArea {
    id: root

    property string caption
    property string symbol
    property color tint
    property color foreground
    property bool selected: false
    property bool stacked: false // alone in its row: the texts stand beside the symbol

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: 1
    implicitHeight: content.implicitHeight + (stacked ? 20 : 28)
    radius: 20
    color: selected ? tint : Theme.palette.muted
    Accessible.description: caption

    Rectangle {
        anchors.fill: parent
        radius: root.radius
        color: "transparent"
        border.width: root.selected ? 1.5 : 1
        border.color: root.selected ? root.foreground : Theme.palette.border
    }
    GridLayout {
        id: content
        x: 10
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width - 20
        columns: root.stacked ? 2 : 1
        columnSpacing: 12
        rowSpacing: 8

        TandriIconTile {
            Layout.alignment: Qt.AlignCenter
            icon: root.symbol
            tint: root.tint
            foreground: root.foreground
            filled: true
        }
        Column {
            Layout.fillWidth: true

            FittingText {
                width: parent.width
                horizontalAlignment: root.stacked ? Text.AlignLeft : Text.AlignHCenter
                text: root.text
                size: 15
                weight: 700
                least: 0.6
                Accessible.ignored: true
            }
            FittingText {
                width: parent.width
                horizontalAlignment: root.stacked ? Text.AlignLeft : Text.AlignHCenter
                text: root.caption
                size: 11.5
                color: Theme.palette.textMuted
                Accessible.ignored: true
            }
        }
    }
}
