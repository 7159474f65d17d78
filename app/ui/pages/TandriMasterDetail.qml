import QtQuick
import Tandri

// A list and what is chosen in it: side by side where there is room, else one at a time. Both stay as they are
// when the window crosses that limit. `split` tells the list how it stands.
FocusScope {
    id: root

    property alias master: masterPane.item
    property alias detail: detailPane.item
    property bool selected: false // something is chosen in the list

    readonly property bool split: TandriDisplayScope.canSplit(width)
    readonly property var fold: split ? TandriDisplayScope.verticalFold : null
    readonly property real masterWidth: !split ? width
        : fold ? Math.max(280, Math.min(mapFromItem(null, fold.bounds.left, 0).x, width - 280))
        : Math.max(300, Math.min(0.42 * width, 388))
    readonly property real detailWidth: split ? width - masterWidth - Math.max(1, fold?.bounds.width ?? 1) : width

    signal close() // the choice is to be taken back

    // The keyboard stays with what is seen, and is seen there when it is in use.
    function keepFocus() {
        if (!activeFocus || split && selected) return
        const reason = Window.activeFocusItem?.focusReason ?? Qt.TabFocusReason
        const pane = selected ? detailScope : masterPane
        pane.forceActiveFocus(reason)
    }
    onSelectedChanged: keepFocus()
    onSplitChanged: keepFocus()

    Keys.onPressed: event => { // F6 as in other programs: nobody tabs through a long list to what stands beside it
        event.accepted = event.key === Qt.Key_F6 && split && selected
        if (event.accepted) (detailScope.activeFocus ? masterPane : detailScope).forceActiveFocus(Qt.TabFocusReason)
    }

    BackHandler {
        enabled: root.selected
        onBackRequested: root.close()
    }

    Pane {
        id: masterPane
        width: root.masterWidth
        height: parent.height
        visible: root.split || !root.selected
        focus: true
    }
    Rectangle {
        x: root.masterWidth
        y: 14
        width: 1
        height: parent.height - 28
        visible: root.split && !root.fold
        color: Theme.palette.border
    }
    ScreenView { // its messages are shown in it
        id: detailScope
        x: root.width - width
        width: root.detailWidth
        height: parent.height
        visible: root.split || root.selected

        Rectangle {
            anchors.fill: parent
            color: Theme.palette.background
            Behavior on color { ColorAnimation { duration: Theme.duration } }
        }
        Pane {
            id: detailPane
            anchors.fill: parent
            focus: true
        }
    }
}
