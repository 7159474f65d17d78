import QtQuick
import Tandri

// Rows on their way out.
Rectangle {
    implicitHeight: group.height + 40
    color: Theme.palette.background

    TandriGroup {
        id: group
        x: 20
        y: 20
        width: parent.width - 40

        Repeater {
            model: [0, 14, 90, 260]

            SwipeAway {
                id: away
                required property int modelData
                width: parent?.width ?? 0
                radius: group.innerRadius
                joined: (Positioner.isFirstItem ? 0 : Qt.TopEdge) | (Positioner.isLastItem ? 0 : Qt.BottomEdge)
                moved: -modelData

                TandriRow {
                    leading: TandriIconTile { icon: "favorite" }
                    title: "20:05"
                    subtitle: "12 · 8 min 5 s"
                }
            }
        }
    }
}
