import QtQuick
import Tandri

// A row of a long list that fills a card: `TandriGroup { LazyColumn { delegate: LazyRow { … } } }`.
TandriRow {
    id: root

    required property var row // of a ListRows

    readonly property Item list: parent
    readonly property TandriGroup card: list?.parent?.parent as TandriGroup
    readonly property bool first: y <= 0
    readonly property bool last: y + height >= (list?.height ?? 0)

    radius: card?.innerRadius ?? 0
    joined: (first ? 0 : Qt.TopEdge) | (last ? 0 : Qt.BottomEdge)

    TandriDivider {
        x: root.card?.dividerIndent ?? 0
        width: root.width - x
        visible: !root.first
    }
}
