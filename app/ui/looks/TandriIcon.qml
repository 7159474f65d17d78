import QtQuick
import Tandri

// A symbol of the icon fonts, by its name in tools/symbols.txt.
Text {
    property string name
    property real size: 24
    property bool filled: false

    width: size
    height: size
    text: name ? Theme.symbol(name) : ""
    textFormat: Text.PlainText
    color: Theme.palette.secondary
    font.family: filled ? "Tandri Symbols Filled" : "Tandri Symbols"
    font.pointSize: Theme.points(size)
    horizontalAlignment: Text.AlignHCenter
    verticalAlignment: Text.AlignVCenter
    Accessible.ignored: true
}
