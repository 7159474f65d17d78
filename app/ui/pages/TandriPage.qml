import QtQuick
import QtQuick.Layouts
import Tandri

// A page: title bar, scrolling body, bottom bar. What is placed in it stands in a column, centred and at most
// `maxWidth` wide; a child with `Layout.fillHeight` takes the height that is left over. A long list is given
// as `list: ListView { … }` instead, with rows of `columnWidth`.
FocusScope {
    id: root

    property bool titleBar: true
    property alias title: bar.title
    property alias titleItem: bar.titleItem // in place of the title's text
    property alias leading: bar.leading // in place of the back arrow
    property alias actions: bar.actions
    property bool hasBack: route !== null && !route.first
    property alias backText: bar.backText

    default property alias content: column.data
    property alias spacing: column.spacing
    property Flickable list
    readonly property alias columnView: columnView // scrolls the column
    property real maxWidth: 720
    property real sidePadding: 20
    property real topPadding: titleBar ? 8 : 24
    property real bottomPadding: 32

    // What the page shows in place of its content until the values that it needs are there.
    property LoadingScreenState loads
    property string loadError
    property alias retryLabel: unreadMessage.retryLabel
    property Item alsoUnread // stays below the message when they could not be read
    readonly property bool ready: !loads || !loads.loading && !loads.failed

    property Item pinnedBar // lies over the top of the column while it is visible
    property Item bottomBar
    property Item floatingButton
    property bool hasRefresh: false // F5 or pulling it down loads it anew
    property bool refreshing: false
    property alias color: surface.color

    readonly property Route route: ScreenView.route
    readonly property real columnWidth: Math.min(maxWidth, width - 2 * sidePadding)
    readonly property real sideMargin: (width - columnWidth) / 2

    signal refresh()

    function scrollTo(part: Item) { body.scrollTo(columnView.contentItem.mapFromItem(part, 0, 0).y) }
    function askRefresh() { refresher.ask() } // as F5 does: the user sees that it goes on

    Keys.onPressed: event => {
        event.accepted = hasRefresh && event.key === Qt.Key_F5
        if (event.accepted) askRefresh()
    }
    Accessible.role: Accessible.Pane
    Accessible.name: title
    onListChanged: if (list) {
        list.leftMargin = list.rightMargin = Qt.binding(() => sideMargin)
        list.topMargin = Qt.binding(() => topPadding)
        list.bottomMargin = Qt.binding(() => bottomPadding)
        list.clip = true
        if (list instanceof ListView) list.keyNavigationEnabled = false // the keys scroll
    }

    Rectangle {
        id: surface
        anchors.fill: parent
        color: Theme.palette.background
        Behavior on color { ColorAnimation { duration: Theme.duration } }
    }
    TandriTitleBar {
        id: bar
        width: parent.width
        height: root.titleBar ? implicitHeight : 0 // also while the page is hidden, or it would come back elsewhere
        visible: root.titleBar
        hasBack: root.hasBack
        onBack: root.route?.back()
        Keys.onPressed: event => body.obey(event) // it may have nothing to go to itself
    }
    Slot {
        x: root.sideMargin
        z: 1
        width: root.columnWidth
        anchors.top: bar.bottom
        item: root.pinnedBar
        stretch: true

        Rectangle {
            anchors.fill: parent
            visible: root.pinnedBar?.visible ?? false
            color: Qt.alpha(root.color, 0.995) // under what is opaque the software renderer forgets to clean up
        }
    }
    TandriScrollView {
        id: body
        objectName: "scroll"
        implicitHeight: 0 // it fills the page
        anchors.fill: parent
        anchors.topMargin: bar.height
        anchors.bottomMargin: foot.height
        focus: true
        covered: root.pinnedBar?.visible ? root.pinnedBar.height : 0
        coveredBelow: root.floatingButton?.visible ? root.floatingButton.height + 16 : 0
        contentItem: root.list ?? columnView
    }
    Item {
        anchors.fill: body
        visible: root.hasRefresh
        clip: true

        PageRefresher {
            id: refresher
            view: body.contentItem as Flickable
            refreshing: root.refreshing
            onRefresh: root.refresh()
        }
    }
    FocusOrder { rows: root.list?.contentItem ?? null }
    Flickable {
        id: columnView
        parent: body
        visible: !root.list
        clip: true
        contentHeight: (root.ready ? column.height : unread.height) + root.topPadding + root.bottomPadding

        Column {
            id: unread
            x: root.sideMargin
            y: root.topPadding
            width: root.columnWidth
            visible: !root.ready

            TandriLoading {
                width: parent.width
                visible: root.loads?.loading ?? false
            }
            TandriLoadError {
                id: unreadMessage
                width: parent.width
                visible: root.loads?.failed ?? false
                message: root.loadError
                damaged: root.loads?.damaged ?? false
                onRetry: root.loads.retry()
            }
            Slot {
                width: parent.width
                visible: root.loads?.failed ?? false
                item: root.alsoUnread
                stretch: true
            }
        }
        ColumnLayout {
            id: column
            visible: root.ready
            readonly property bool filled: Array.from(children).some(child => child.Layout.fillHeight && !(child instanceof RowLayout))
            x: root.sideMargin
            y: root.topPadding
            width: root.columnWidth
            height: Math.max(implicitHeight, filled ? columnView.height - root.topPadding - root.bottomPadding : 0)
            spacing: 0
        }
        MouseArea { // a click beside the buttons of the pinned bar is not for what has been scrolled under them
            parent: columnView // so a finger can still drag the page from there
            x: root.sideMargin
            width: root.columnWidth
            height: body.covered
            hoverEnabled: true
        }
    }
    PageMessages {
        id: messages
        anchors.bottom: foot.top
    }
    Slot {
        anchors.right: parent.right
        anchors.bottom: messages.top
        anchors.margins: 16
        item: root.floatingButton
    }
    Slot {
        id: foot
        width: parent.width
        height: implicitHeight
        anchors.bottom: parent.bottom
        item: root.bottomBar
        stretch: true
    }
}
