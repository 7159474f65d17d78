import Tandri

// An attachment of an entry that is being written.
JournalInlineMediaFigure {
    required property JournalEditorPart part
    readonly property var row: part.row

    media: row.media
    caption: row.caption
    canEditPhoto: row.canEditPhoto
    canMoveUp: row.canMoveUp
    canMoveDown: row.canMoveDown
    tappable: true
    enabled: !part.screen.busy
    onClicked: part.screen.look(row.index)
    onEditPhoto: part.screen.editPhoto(row.index)
    onCaptionEdited: text => part.screen.setCaption(row.index, text)
    onMoveUp: part.moved(true)
    onMoveDown: part.moved(false)
    onRemove: part.removed()
}
