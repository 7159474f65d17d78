import Tandri

// The toolbar above the text of a cloud entry.
JournalRichFormatToolbar {
    id: root

    required property CloudJournalEditorScreenState screen
    required property RichNoteField field

    readonly property TandriIconButton polish: TandriIconButton {
        enabled: root.screen.editable
        icon.name: "edit_note"
        tooltip: qsTr("润色日记")
        onClicked: root.screen.polish()
    }

    canFormat: screen.editable
    hasStamp: screen.editable
    trailing: screen.hasWritingHelp ? polish : null
    onCommand: command => field.apply(command)
    onStamp: field.insertOwnLine(screen.stamp())
}
