import Tandri

TandriMasterDetail {
    id: root

    required property JournalScreenState screen

    readonly property ScreenView reading: ScreenView { screen: root.screen.reading }
    readonly property TandriMemoryPlaceholder nothing: TandriMemoryPlaceholder {}

    selected: screen.selected !== ""
    master: JournalTimeline {
        screen: root.screen
        split: root.split
    }
    detail: selected ? reading : nothing
    onClose: screen.select("")
}
