import QtQuick
import Tandri

// Says who may read an entry.
Rectangle {
    id: root

    property alias text: label.text
    property alias icon: label.icon
    property bool pending: false // the service has not confirmed it yet

    implicitWidth: label.implicitWidth + 20
    implicitHeight: label.implicitHeight + 8
    radius: Math.min(height / 2, 14)
    color: pending ? Theme.palette.tertiarySoft : Theme.palette.muted
    Accessible.role: Accessible.StaticText
    Accessible.name: text

    ButtonLabel {
        id: label
        x: 10
        y: 4
        width: parent.width - 20
        iconSize: 14
        iconColor: color
        gap: 5
        size: 12
        weight: 600
        color: root.pending ? Theme.palette.tertiary : Theme.palette.textMuted
    }
}
