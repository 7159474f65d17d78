import QtQuick
import Tandri

// A small label that cannot be tapped.
Rectangle {
    property alias text: label.text
    property alias foreground: label.color

    implicitWidth: label.implicitWidth + 20
    implicitHeight: label.height + 6
    radius: height / 2
    color: Theme.palette.secondarySoft

    TandriText {
        id: label
        x: 10
        y: 3
        width: parent.width - 20
        size: 12
        weight: 600
        color: Theme.palette.secondary
        horizontalAlignment: Text.AlignHCenter
    }
}
