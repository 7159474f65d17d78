import Tandri

CloudPage {
    id: root

    required property CloudWorkspaceScreenState screen

    readonly property ScreenView reading: ScreenView { screen: root.screen.reading }
    readonly property TandriMemoryPlaceholder nothing: TandriMemoryPlaceholder {
        unavailable: root.screen.gone
        hasBack: unavailable
    }

    shows: screen

    TandriMasterDetail {
        id: panes
        anchors.fill: parent
        selected: root.screen.selected !== ""
        master: CloudMemories {
            screen: root.screen
            split: panes.split
        }
        detail: selected && !root.screen.gone ? root.reading : root.nothing
        onClose: root.screen.select("")
    }
}
