import QtQuick
import QtQuick.Templates as T
import Tandri

// Placed in a text: a selection that is pulled to the edge of the page takes the page along.
Item {
    id: root

    readonly property T.TextArea text: parent as T.TextArea
    readonly property alias pressed: hand.active

    PointHandler {
        id: hand
        parent: root.text // from any other item the page would take the mouse, to be dragged itself
        acceptedDevices: PointerDevice.AllDevices & ~PointerDevice.TouchScreen
    }
    Timer {
        interval: 50
        repeat: true
        running: hand.active && root.text.selectionStart < root.text.selectionEnd
        onTriggered: {
            let page = root.text.parent
            while (page && !(page instanceof TandriScrollView)) page = page.parent
            if (!page) return
            const there = hand.point.scenePosition, y = page.mapFromItem(null, there).y
            const beyond = Math.min(0, y - page.covered - 12) + Math.max(0, y + 12 - page.height)
            if (!beyond) return
            page.scrollBy(Math.max(-60, Math.min(2 * beyond, 60)))
            const at = root.text.mapFromItem(null, there)
            root.text.moveCursorSelection(root.text.positionAt(at.x, at.y))
        }
    }
}
