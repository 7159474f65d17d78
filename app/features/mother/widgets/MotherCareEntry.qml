import QtQuick
import Tandri

// One entry of the mother's care.
TandriRow {
    id: root

    required property var row // { id, title, details, icon, tint, foreground }
    readonly property alias removing: bin

    signal remove(id: real)

    leading: TandriIconTile {
        icon: root.row.icon
        tint: root.row.tint
        foreground: root.row.foreground
    }
    title: row.title
    subtitle: row.details
    trailing: TandriIconButton {
        id: bin
        icon.name: "delete"
        foreground: Theme.palette.textMuted
        tooltip: qsTr("删除")
        Accessible.description: root.title + " " + root.subtitle
        onClicked: root.remove(root.row.id)
    }
}
