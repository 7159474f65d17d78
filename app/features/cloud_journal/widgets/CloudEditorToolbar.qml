import Tandri

// The toolbar above the text of a cloud entry.
JournalRichFormatToolbar {
    required property CloudJournalEditorScreenState screen
    required property RichNoteField field

    canFormat: screen.editable
    hasStamp: screen.editable
    onCommand: command => field.apply(command)
    onStamp: field.insertOwnLine(screen.stamp())
}
