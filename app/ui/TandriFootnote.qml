import QtQuick
import Tandri

// Explains a group, under it.
Item {
    property alias text: label.text

    implicitWidth: label.implicitWidth + 32
    implicitHeight: label.height + 10

    TandriText {
        id: label
        x: 16
        y: 10
        width: parent.width - 32
        size: 12
        lineFactor: 1.6
        color: Theme.palette.textMuted
    }
}
