import QtQuick
import Tandri

// A text or an attachment of an entry that is being written. It keeps its view, and with it the cursor, while
// others come and go around it.
Loader {
    id: root

    required property var row
    required property JournalEditorScreenState screen
    readonly property RichNoteField text: item as RichNoteField // none of an attachment

    signal visited()
    signal moved(bool up)
    signal removed()

    Component.onCompleted: setSource(row.isText ? "JournalEditorText.qml" : "JournalEditorAttachment.qml", { part: root })
}
