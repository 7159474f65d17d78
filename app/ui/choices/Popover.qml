import QtQuick
import QtQuick.Templates as T
import Tandri

// A panel that hangs under its parent, or stands above it where there is more room. A click beside it, Escape
// or the back key closes it, and the parent has the focus again.
T.Popup {
    id: root

    property real maxHeight: 320
    property int focusReason: Qt.OtherFocusReason

    readonly property Item anchor: parent
    readonly property bool usable: anchor.visible && anchor.enabled
    property real roomBelow: 0
    property real roomAbove: 0
    property bool filled: false // while it is open: many rows take long to make, and most panels are never opened
    property real tallest: 0 // a list that is searched grows shorter, and stays on its side
    readonly property bool above: Math.min(tallest, maxHeight) > roomBelow && roomAbove > roomBelow

    margins: 8
    padding: 6
    modal: true
    dim: false
    focus: true
    closePolicy: T.Popup.CloseOnEscape | (fresh.running ? T.Popup.CloseOnPressOutsideParent : T.Popup.CloseOnPressOutside)
    y: above ? -height - 4 : parent.height + 4
    height: above ? Math.min(tallest, maxHeight, roomAbove) : Math.min(implicitHeight, maxHeight, roomBelow)
    implicitHeight: contentHeight + 2 * padding

    onImplicitHeightChanged: tallest = Math.max(tallest, implicitHeight)
    onAboutToShow: {
        fresh.restart()
        filled = true
        tallest = implicitHeight
        const top = parent.mapToItem(null, 0, 0).y
        roomAbove = top - 12
        roomBelow = parent.Window.height - top - parent.height - 12
        focusReason = parent.focusReason ?? Qt.OtherFocusReason
    }
    onClosed: {
        if (usable) anchor.forceActiveFocus(focusReason)
        filled = false
    }
    onUsableChanged: if (!usable) close()

    background: TandriSurface {
        radius: 14
        raised: true
        border.color: Theme.palette.borderStrong
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.duration / 2 }
        NumberAnimation { property: "scale"; from: 0.96; to: 1; duration: Theme.duration / 2; easing.type: Easing.OutCubic }
    }

    Timer { // the second half of a double click on the parent closes nothing
        id: fresh
        interval: Application.styleHints.mouseDoubleClickInterval
    }
    Shortcut {
        sequences: ["Alt+Left", "Back"]
        enabled: root.visible
        onActivated: root.close()
    }
}
