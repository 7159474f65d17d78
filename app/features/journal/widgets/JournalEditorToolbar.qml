import Tandri

// The toolbar of the entry that is being written. It works on the text that was written in last.
JournalRichFormatToolbar {
    id: root

    required property JournalEditorScreenState screen
    required property JournalEditorPart writing

    function pick(video: bool) {
        writing.text.dropEmptyMarks()
        screen.pick(video, writing.row.index, writing.text.cursorPosition)
    }

    canFormat: !screen.busy
    hasPhoto: screen.takesPhotos
    hasVideo: screen.takesVideo
    hasStamp: !screen.busy
    onCommand: command => writing.text.apply(command)
    onPhoto: pick(false)
    onVideo: pick(true)
    onStamp: writing.text.insertOwnLine(screen.stamp())
}
