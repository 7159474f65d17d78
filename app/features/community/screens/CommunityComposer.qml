pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriSheet {
    id: root

    required property CommunityComposerState screen

    enableDrag: false
    Accessible.name: qsTr("分享日常")
    Keys.onEscapePressed: event => {
        event.accepted = !screen.busy && !Window.activeFocusItem?.inputMethodComposing // an upload goes on
        if (event.accepted) screen.leave()
    }

    ColumnLayout {
        spacing: 0

        UnsavedChangesGuard {
            dirty: root.screen.unkept
            onlyWindow: true
            onWindowCloses: root.screen.keep()
        }
        BackHandler { onBackRequested: root.screen.leave() }
        CommunitySignedOut {
            visible: !root.screen.signedIn
            onClose: root.screen.leave()
        }
        CommunityComposerForm {
            Layout.margins: 16
            visible: root.screen.signedIn
            screen: root.screen
        }
    }
}
