import QtQuick
import Tandri

// The name of a milestone that an entry records.
Rectangle {
    property alias text: label.text

    implicitWidth: label.implicitWidth + 24
    implicitHeight: label.implicitHeight + 10
    radius: Math.min(height / 2, 16)
    color: Theme.palette.tertiarySoft

    ButtonLabel {
        id: label
        x: 12
        y: 5
        width: parent.width - 24
        icon: "star"
        iconSize: 15
        iconColor: Theme.palette.tertiary
        gap: 5
        size: 12.5
        weight: 600
        color: Theme.palette.tertiary
    }
}
