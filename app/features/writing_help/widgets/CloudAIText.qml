import QtQuick
import QtQuick.Layouts
import Tandri

// A version of the user's text under its title.
ColumnLayout {
    id: root

    property string title
    property string icon: "notes"
    property string text

    Layout.fillWidth: true
    Layout.topMargin: 16
    spacing: 8

    RowLayout {
        spacing: 8

        TandriIcon {
            name: root.icon
            size: 20
            color: Theme.palette.primary
        }
        TandriText {
            Layout.fillWidth: true
            text: root.title
            weight: 700
            Accessible.role: Accessible.Heading
        }
    }
    TandriText {
        Layout.fillWidth: true
        text: root.text
        size: 15
        lineFactor: 1.7
    }
}
