import QtQuick
import Tandri

// The whole window. Around its content it fills what a platform's system bar or fold leaves to the program.
Rectangle {
    id: root

    default property alias content: room.data

    readonly property var padding: TandriDisplayScope.padding
    readonly property var fold: TandriDisplayScope.horizontalFold

    color: Theme.palette.background
    Behavior on color { ColorAnimation { duration: Theme.duration } }

    Item {
        id: room
        x: root.padding.left
        y: root.padding.top
        width: root.width - root.padding.left - root.padding.right
        height: (root.fold ? root.fold.bounds.top : root.height - root.padding.bottom) - y
    }

    TandriSurface {
        id: deck

        readonly property TandriWindowTabletop owner: root.fold ? TandriDisplayScope.tabletop.owner as TandriWindowTabletop : null
        property Item shown

        objectName: "duo-tabletop-deck"
        x: room.x
        y: (root.fold?.bounds.bottom ?? 0) + 8
        width: room.width
        height: root.height - y - root.padding.bottom - 8
        visible: shown !== null
        radius: 26
        color: Theme.palette.muted
        border.color: "transparent"

        onOwnerChanged: {
            shown?.destroy()
            shown = owner?.tabletop?.createObject(place) ?? null
            if (shown) shown.anchors.fill = place
        }

        Item {
            id: place
            anchors.fill: parent
            anchors.margins: 16
        }
    }

    Loader {
        x: TandriDisplayScope.edge === TandriDisplayScope.Left ? 0 : root.width - width
        width: TandriDisplayScope.barWidth
        height: root.height
        active: TandriDisplayScope.hostsNavigation
        sourceComponent: WindowRail {}
    }
}
