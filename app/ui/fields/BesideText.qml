import QtQuick
import Tandri

// Under and around a text: a press beside it is meant for the letter next to it, also to pull from there.
MouseArea {
    id: root

    required property Item input
    required property TextEntry entry
    property Item seen: input // what shows it, or a part of it
    property bool oneLine: false

    property int from
    property bool pulled

    function letterAt(mouse: MouseEvent): int {
        const shown = mapToItem(seen, mouse.x, mouse.y)
        // Above and below the lines that are seen means the next one of these, unless it is pulled on.
        const y = containsMouse ? Math.max(4, Math.min(shown.y, seen.height - 4)) : shown.y
        const letters = entry.lettersAt(input, seen.mapToItem(input, shown.x, y))
        return input.positionAt(letters.x, letters.y)
    }

    cursorShape: Qt.IBeamCursor
    onPressed: mouse => {
        input.forceActiveFocus(Qt.MouseFocusReason)
        preventStealing = mouse.source === Qt.MouseEventNotSynthesized // a finger scrolls the page
        pulled = false
        from = letterAt(mouse)
        if (input.preeditText) return
        if (third.running && oneLine) input.selectAll()
        else input.cursorPosition = from
    }
    onDoubleClicked: {
        entry.selectWord()
        third.restart()
    }
    onPositionChanged: mouse => {
        const to = letterAt(mouse)
        pulled = pulled || to !== from
        if (pulled && preventStealing && !third.running && !input.preeditText) input.select(from, to)
    }

    Timer { // a further click would be the third
        id: third
        interval: Application.styleHints.mouseDoubleClickInterval
    }
}
