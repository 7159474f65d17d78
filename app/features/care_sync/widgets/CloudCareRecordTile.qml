import QtQuick
import Tandri

// One care record in the cloud. The first one of a day stands under its date.
Column {
    id: root

    required property var row // { day, icon, look, title, details, version }
    readonly property var looks: ({
        baby: [Theme.palette.secondarySoft, Theme.palette.secondary],
        mother: [Theme.palette.primarySoft, Theme.palette.primary],
        deleted: [Theme.palette.muted, Theme.palette.textMuted]
    })[row.look]

    bottomPadding: 8

    TandriSectionHeader {
        width: parent.width
        visible: title
        title: root.row.day
    }
    TandriGroup {
        width: parent.width

        TandriRow {
            leading: TandriIconTile {
                icon: root.row.icon
                tint: root.looks[0]
                foreground: root.looks[1]
            }
            title: root.row.title
            subtitle: root.row.details
            trailing: TandriText {
                text: root.row.version
                size: 11
                color: Theme.palette.textMuted
            }
        }
    }
}
