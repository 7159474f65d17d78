import QtQuick
import Tandri

// A symbol and a text beside it, centred together; either may be missing.
Item {
    id: root

    property string icon
    property bool busy: false // a turning wheel stands in place of the symbol
    property real iconSize: 20
    property real gap: 8
    property alias iconColor: symbol.color
    property alias filled: symbol.filled
    property alias text: label.text
    property alias size: label.size
    property alias weight: label.weight
    property alias lineFactor: label.lineFactor
    property alias color: label.color
    property alias underline: label.font.underline

    readonly property bool hasIcon: icon !== "" || busy
    readonly property real iconRoom: hasIcon ? iconSize + (text ? gap : 0) : 0

    // Measured, because a wrapping text gives its own full width only after it has been laid out.
    implicitWidth: iconRoom + (text ? Theme.textWidth(text, label.font) + 2 : 0)
    implicitHeight: Math.max(hasIcon ? iconSize + 2 : 0, text ? label.height : 0)

    TandriIcon {
        id: symbol
        x: Math.round((root.width - root.iconRoom - (root.text ? label.contentWidth : 0)) / 2)
        anchors.verticalCenter: parent.verticalCenter
        visible: name && !root.busy
        name: root.icon
        size: root.iconSize
    }
    Loader {
        readonly property bool turns: root.busy

        x: symbol.x
        anchors.verticalCenter: parent.verticalCenter
        onTurnsChanged: turns ? setSource("../pages/TandriSpinner.qml", { radius: root.iconSize / 2, color: symbol.color })
                              : source = ""
    }
    TandriText {
        id: label
        x: root.iconRoom
        width: root.width - x
        anchors.verticalCenter: parent.verticalCenter
        visible: text
        horizontalAlignment: Text.AlignHCenter
        Accessible.ignored: true
    }
}
