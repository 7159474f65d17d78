import QtQuick
import QtQuick.Layouts
import Tandri

// A row that shows a time and lets the user pick another.
TandriRow {
    id: root

    property string icon: "schedule"
    property string time
    property color tint: Theme.palette.primarySoft
    property color foreground: Theme.palette.primary

    tappable: true
    chevron: false
    leading: TandriIconTile {
        icon: root.icon
        tint: root.tint
        foreground: root.foreground
    }
    trailing: RowLayout {
        spacing: 8

        TandriText {
            Layout.fillWidth: true
            horizontalAlignment: Text.AlignRight
            text: root.time
            weight: 600
            color: Theme.palette.adaptForeground(root.foreground)
        }
        TandriIcon {
            name: "edit_calendar"
            size: 18
            color: Theme.palette.adaptForeground(root.foreground)
        }
    }
}
