import QtQuick
import QtQuick.Templates as T
import Tandri

// The strip of a day along which one looks through it. It asks for the moment to show; a negative one ends it.
T.Slider {
    id: root

    property alias spans: strip.spans
    property alias feeds: strip.feeds
    property alias cursor: strip.cursor
    property real start // where the keyboard begins

    signal scrubbed(moment: real)

    function step(quarters: int) {
        const quarter = Math.round(cursor * 96) + quarters
        scrubbed(cursor < 0 ? start : Math.max(0, Math.min(quarter, 96)) / 96)
    }

    implicitHeight: 20
    focusPolicy: Qt.StrongFocus
    to: 24 // hours, for screen readers
    value: cursor * 24
    Accessible.onIncreaseAction: step(1)
    Accessible.onDecreaseAction: step(-1)

    Keys.onPressed: event => {
        if (event.modifiers & ~Qt.KeypadModifier)
            return
        const scrubbing = cursor >= 0
        if (event.key === Qt.Key_Left)
            step(-1)
        else if (event.key === Qt.Key_Right)
            step(1)
        else if (event.key === Qt.Key_Home && scrubbing)
            scrubbed(0)
        else if (event.key === Qt.Key_End && scrubbing)
            scrubbed(1)
        else if (event.key === Qt.Key_Escape && scrubbing)
            scrubbed(-1)
        else
            return
        event.accepted = true
    }

    RhythmStrip {
        id: strip
        anchors.fill: parent
    }
    MouseArea {
        property real pressX

        function scrub() { root.scrubbed(Math.max(0, Math.min(mouseX / width, 1))) }

        anchors.fill: parent
        preventStealing: Math.abs(mouseX - pressX) > 8 // by now it is no attempt to scroll the page
        onPressed: {
            pressX = mouseX
            root.forceActiveFocus(Qt.MouseFocusReason)
            scrub()
        }
        onPositionChanged: scrub()
    }
    FocusRing {
        control: root
        radius: 12
    }
}
