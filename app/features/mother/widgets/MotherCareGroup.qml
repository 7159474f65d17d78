pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What the mother has recorded for herself.
TandriGroup {
    id: root

    required property ListRows records // { title, details }

    signal tap()

    LazyColumn {
        width: parent.width
        model: root.records
        delegate: LazyRow {
            leading: TandriIconTile {
                icon: "favorite"
                tint: Theme.palette.primarySoft
                foreground: Theme.palette.primary
            }
            title: row.title
            subtitle: row.details
            tappable: true
            onTap: root.tap()
        }
    }
}
