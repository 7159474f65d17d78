import QtQuick
import Tandri

// The rounded badge with a symbol that usually leads a row.
CrispRectangle {
    property alias icon: symbol.name
    property alias filled: symbol.filled
    property color tint: "#f3f5f0"
    property color foreground: "#4d6b57"

    implicitWidth: 38
    implicitHeight: 38
    radius: 12
    color: Theme.palette.adaptTileSurface(tint)

    TandriIcon {
        id: symbol
        anchors.centerIn: parent
        size: 20
        color: Theme.palette.adaptForeground(parent.foreground)
    }
}
