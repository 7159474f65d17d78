import QtQuick
import Tandri

// Shows the short messages of a page at its lower edge. Pulling one down, or Escape, sends it away. Ctrl+Z takes
// back what it offers to undo: Tab would not get there in time.
Item {
    id: root

    required property SnackBars bars
    readonly property bool shown: bars.shown

    function take() {
        pull.distance = 0
        if (!bars.shown) return // the last one is still seen while it fades
        card.text = bars.text
        card.action = bars.action
        card.pill = bars.pill
        card.closable = bars.offers
        if (visible) Announcer.say(card) // several pages may have the same messages
    }

    implicitHeight: card.height + 24
    opacity: shown ? 1 : 0 // never invisible: what appears is said by itself, and then a second time
    onShownChanged: if (!shown) gone.restart()
    Behavior on opacity { NumberAnimation { duration: Theme.duration } }

    Component.onCompleted: take()
    Connections {
        target: root.bars
        function onChanged() { root.take() }
    }

    Shortcut {
        sequences: ["Ctrl+Z"]
        enabled: root.visible && root.bars.pill
        onActivated: root.bars.run()
    }
    Timer {
        id: gone
        interval: 1.5 * Theme.duration
    }
    MouseArea { // who clicks on it a moment too late means no button that lies below
        anchors.fill: card
        enabled: gone.running
    }
    SnackBarCard {
        id: card
        enabled: root.shown
        anchors.horizontalCenter: parent.horizontalCenter
        y: 8 + (1 - root.opacity) * 16 + pull.distance
        width: Math.min(root.width - 32, Window.width < 768 ? Infinity : 420)
        onRun: root.bars.run()
        onClose: root.bars.hide()
        Keys.onEscapePressed: root.bars.hide()

        DragHandler {
            id: pull
            property real distance: 0
            target: null
            xAxis.enabled: false
            onTranslationChanged: distance = Math.max(0, translation.y)
            onActiveChanged: {
                if (!active && distance > 24) root.bars.hide()
                else if (!active) distance = 0
            }
        }
    }
}
