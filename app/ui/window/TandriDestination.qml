import QtQuick
import Tandri

// One place of a navigation bar or rail. Tab reaches the selected one; the arrow keys reach the others.
TapArea {
    id: root

    required property int index
    property string symbol
    property bool selected: false
    property bool labelled: true
    property int selectedWeight: 700
    property bool beside: false // the label stands beside the icon instead of under it

    focusPolicy: selected ? Qt.TabFocus : Qt.NoFocus
    implicitHeight: beside || !labelled ? 48 : 32 + label.implicitHeight + 20
    radius: 14
    hoverColor: "transparent"
    pressColor: "transparent"

    role: Accessible.PageTab
    Accessible.selectable: true
    Accessible.selected: selected

    Rectangle {
        id: mark
        x: root.beside ? 0 : (root.width - width) / 2
        y: root.beside ? 0 : root.labelled ? 8 : (root.height - height) / 2
        width: root.beside ? root.width : Math.min(60, root.width)
        height: root.beside ? root.height : 32
        radius: 14
        color: root.selected ? Theme.palette.primarySoft
             : root.hovered || root.down ? Qt.alpha(Theme.palette.text, 0.05) : Qt.alpha(Theme.palette.primarySoft, 0)
        Behavior on color { ColorAnimation { duration: Theme.duration } }
    }
    TandriIcon {
        id: picture
        x: root.beside ? 16 : mark.x + (mark.width - width) / 2
        y: mark.y + (mark.height - height) / 2
        name: root.symbol
        filled: root.selected
        color: root.selected ? Theme.palette.primary : Theme.palette.textMuted
    }
    TandriText {
        id: label
        x: root.beside ? picture.x + picture.width + 12 : 0
        y: root.beside ? (root.height - height) / 2 : mark.y + mark.height + 4
        width: root.width - x
        visible: root.labelled
        text: root.text
        size: root.beside ? 14 : 12 * Math.min(1, 1.25 / Theme.textFactor) // the places are narrow
        weight: root.selected ? root.selectedWeight : 500
        lineFactor: 1.3
        color: picture.color
        horizontalAlignment: root.beside ? Text.AlignLeft : Text.AlignHCenter
        wrapMode: Text.NoWrap
        fontSizeMode: Text.HorizontalFit // long words and large texts: no label is cut
        minimumPointSize: Theme.points(8)
        Accessible.ignored: true
    }
}
