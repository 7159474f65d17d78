import QtQuick
import QtQuick.Layouts
import Tandri

// A version of the user's text under its title.
Column {
    id: root

    property string title
    property string icon: "notes"
    property string text

    Layout.fillWidth: true
    Layout.topMargin: 16
    spacing: 8

    Item {
        width: root.width
        height: Math.max(mark.height, title.height)

        TandriIcon {
            id: mark
            anchors.verticalCenter: parent.verticalCenter
            name: root.icon
            size: 20
            color: Theme.palette.primary
        }
        TandriText {
            id: title
            x: 28
            width: parent.width - x
            anchors.verticalCenter: parent.verticalCenter
            text: root.title
            weight: 700
            Accessible.role: Accessible.Heading
        }
    }
    TandriText {
        width: root.width
        text: root.text
        written: true
        size: 15
        lineFactor: 1.7
    }
}
