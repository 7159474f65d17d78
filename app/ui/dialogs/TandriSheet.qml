import QtQuick
import Tandri

// The frame of a sheet's view: it floats above the window's lower edge, or stands on it, as high as its
// content. Dragging it down closes it like a click beside it.
FocusScope {
    id: root

    default property alias content: place.data
    property color backgroundColor: Theme.palette.card // a fixed day colour shows its counterpart at night
    property bool enableDrag: true
    property bool docked: false // stands on the edge
    property bool scrolls: true // false: the content fills the sheet and scrolls by itself

    readonly property real maxHeight: 0.92 * height - 8
    readonly property Item body: place.children[0] ?? null

    implicitWidth: 660
    implicitHeight: Math.ceil(((body?.implicitHeight ?? 0) + 8) / 0.92)

    Accessible.role: Accessible.Dialog

    TandriSurface {
        id: frame

        property real dragged: 0
        readonly property real below: root.docked ? radius + 1 : -8 // the window's edge

        x: (parent.width - width) / 2
        y: parent.height - height + below + dragged
        width: Math.min(640, parent.width - (root.docked ? 0 : 20))
        height: Math.min(root.body?.implicitHeight ?? 0, root.maxHeight) + Math.max(0, below)
        radius: root.docked ? 24 : 28
        raised: true
        color: Theme.palette.adaptSurface(root.backgroundColor)

        Behavior on dragged {
            enabled: !drag.active
            NumberAnimation { duration: Theme.duration; easing.type: Easing.OutCubic }
        }

        MouseArea { // only a click beside the sheet closes it
            anchors.fill: parent
            hoverEnabled: true
        }
        DragHandler {
            id: drag
            enabled: root.enableDrag
            target: null
            xAxis.enabled: false
            onActiveTranslationChanged: frame.dragged = Math.max(0, activeTranslation.y)
            onActiveChanged: {
                if (active)
                    return
                if (frame.dragged > Math.min(120, frame.height / 4) || centroid.velocity.y > 800)
                    root.ScreenView.route?.back()
                if (!root.ScreenView.route?.closing)
                    frame.dragged = 0
            }
        }
        TandriScrollView {
            id: scroll
            focus: true
            corner: frame.radius
            width: parent.width
            height: parent.height - Math.max(0, frame.below)
            contentHeight: place.height

            Item {
                id: place
                width: frame.width
                height: root.scrolls ? root.body?.implicitHeight ?? 0 : scroll.height
            }
        }
        Binding {
            target: root.body
            property: "width"
            value: frame.width
        }
        Binding {
            target: root.body
            property: "height"
            value: place.height
        }
    }
}
