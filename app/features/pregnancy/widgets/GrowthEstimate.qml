import QtQuick
import Tandri

// The weight that follows from what is typed.
Rectangle {
    id: root

    property alias text: label.text

    implicitWidth: label.x + label.implicitWidth + 12
    implicitHeight: label.height + 12
    radius: height / 2
    color: Theme.palette.secondarySoft

    TandriIcon {
        x: 12
        anchors.verticalCenter: parent.verticalCenter
        name: "auto_awesome"
        size: 16
        color: Theme.palette.secondary
    }
    TandriText {
        id: label
        x: 34
        y: 6
        width: root.width - x - 12
        size: 12.5
        weight: 600
        maximumLineCount: 1
        elide: Text.ElideRight
        color: Theme.palette.secondary
    }
}
