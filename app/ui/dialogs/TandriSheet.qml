import QtQuick
import Tandri

// The frame of a sheet's view: it floats above the window's lower edge, or stands on it, as high as its
// content. Dragging it down closes it like a click beside it.
FocusScope {
    id: root

    default property alias content: place.data
    property color backgroundColor: Theme.palette.card // a fixed day colour shows its counterpart at night
    property bool enableDrag: true
    property bool hasHandle: false // shows that it can be dragged
    property bool docked: false // stands on the edge
    property bool scrolls: true // false: the content fills the sheet and scrolls by itself

    readonly property real maxHeight: 0.92 * height - 8
    readonly property Item body: place.children[0] ?? null
    readonly property real bodyTop: hasHandle ? 18 : 0
    readonly property real bodyHeight: body?.implicitHeight ?? 0

    implicitWidth: 660
    implicitHeight: Math.ceil((bodyTop + bodyHeight + 8) / 0.92)

    Accessible.role: Accessible.Dialog

    TandriSurface {
        id: frame

        property real dragged: 0
        readonly property real below: root.docked ? radius + 1 : -8 // the window's edge

        x: (parent.width - width) / 2
        y: parent.height - height + below + dragged
        width: Math.min(640, parent.width - (root.docked ? 0 : 20))
        height: Math.min(root.bodyTop + root.bodyHeight, root.maxHeight) + Math.max(0, below)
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
        DragHandler { // it also hears what is pulled on a dialog above
            id: drag
            enabled: root.enableDrag && (root.ScreenView.route?.top ?? true)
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
        Rectangle {
            y: 14
            width: 40
            height: 4
            anchors.horizontalCenter: parent.horizontalCenter
            visible: root.hasHandle
            radius: 2
            color: Theme.palette.borderStrong
        }
        TandriScrollView {
            id: scroll

            readonly property int inset: !root.docked && root.bodyTop + root.bodyHeight > root.maxHeight ? 10 : 0

            focus: true
            corner: frame.radius
            y: Math.max(root.bodyTop, inset)
            width: parent.width
            height: parent.height - y - inset - Math.max(0, frame.below) // what scrolls stays within the corners
            contentHeight: place.height

            Item {
                id: place
                width: frame.width
                height: root.scrolls ? root.bodyHeight : scroll.height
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
