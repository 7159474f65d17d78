import QtQuick
import Tandri

// A text or an attachment of an entry that is being written. It keeps its view, and with it the cursor, while
// others come and go around it.
Loader {
    id: root

    required property var row
    required property JournalEditorScreenState screen

    signal visited(RichNoteField text)

    Component.onCompleted: setSource(row.isText ? "JournalEditorText.qml" : "JournalEditorAttachment.qml", { part: root })
}
