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

    // The end of a row has half of its width: with large texts a date would be broken there.
    readonly property bool beside: 2 * (Theme.textWidth(time.split(" ")[0], value.font) + 28) <= width - 80

    tappable: true
    chevron: false
    subtitle: beside ? "" : time
    leading: TandriIconTile {
        icon: root.icon
        tint: root.tint
        foreground: root.foreground
    }
    trailing: RowLayout {
        spacing: 8

        TandriText {
            id: value
            Layout.fillWidth: true
            visible: root.beside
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
