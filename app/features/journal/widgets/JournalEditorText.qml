import QtQuick
import Tandri

// One text of an entry that is being written.
RichNoteField {
    id: root

    required property JournalEditorPart part
    property bool isNext: false // the cursor comes here once everything has its place, and the page follows it

    text: part.row.text
    hint: part.row.hint
    minLines: part.row.lines
    enabled: !part.screen.busy
    onChanged: text => part.screen.setText(part.row.index, text)
    onUndoing: event => event.accepted = part.screen.takeBack()
    onActiveFocusChanged: if (activeFocus) part.visited()
    Component.onCompleted: if (part.row.index === 0) part.visited()

    Connections {
        target: root.part.screen
        function onWriteAt(text: int, cursor: int) {
            if (text !== root.part.row.index) return
            root.cursorPosition = cursor
            root.isNext = true
        }
        function onCarried(text: int, cursor: int) {
            if (text === root.part.row.index) root.cursorPosition = cursor
        }
    }
    Connections {
        target: root.isNext ? root.Window.window : null
        function onAfterAnimating() {
            root.isNext = false
            root.forceActiveFocus(Qt.OtherFocusReason)
        }
    }
}
