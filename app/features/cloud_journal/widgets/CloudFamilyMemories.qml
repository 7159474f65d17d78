pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The list side of a family's journal.
TandriPage {
    id: root

    required property CloudFamilyJournalScreenState screen
    property bool split: false // it stands beside what is read

    property var places: ({}) // where each of the two views was left
    readonly property bool showsDrafts: screen.view === CloudFamilyJournalScreenState.Drafts

    function show(view: int) {
        places[screen.view] = columnView.contentY
        screen.view = view
        later.start()
    }

    title: qsTr("家庭回忆")
    topPadding: pinnedBar.height
    bottomPadding: 100 // the button covers no entry
    loads: screen
    loadError: showsDrafts ? qsTr("暂时无法读取草稿，请重试。") : qsTr("暂时无法打开家庭回忆")
    retryLabel: showsDrafts ? qsTr("重新读取草稿") : qsTr("重新读取")
    hasRefresh: true
    refreshing: screen.syncing
    onRefresh: screen.sync()

    actions: [
        TandriIconButton {
            visible: root.split && root.screen.canWrite
            enabled: !root.screen.working
            icon.name: "add"
            tooltip: qsTr("写家庭日记")
            onClicked: root.screen.write()
        },
        TandriIconButton {
            icon.name: "refresh"
            tooltip: root.showsDrafts ? qsTr("重新读取草稿") : qsTr("刷新家庭回忆")
            onClicked: root.showsDrafts ? root.screen.retry() : root.screen.sync()
        }
    ]
    floatingButton: TandriFloatingButton {
        visible: !root.split && root.screen.canWrite
        enabled: !root.screen.working
        icon.name: "add"
        tooltip: qsTr("写家庭日记")
        onClicked: root.screen.write()
    }

    pinnedBar: Item {
        implicitHeight: views.height

        PillChoices {
            id: views
            width: parent.width
            options: [
                { value: CloudFamilyJournalScreenState.Shared, label: qsTr("已分享") },
                { value: CloudFamilyJournalScreenState.Drafts, label: qsTr("我的草稿") }
            ]
            selected: root.screen.view
            onChosen: view => root.show(view)
        }
    }

    Timer {
        id: later
        interval: 0 // once the other view is laid out
        onTriggered: root.columnView.contentY = root.places[root.screen.view] ?? 0
    }
    CloudFamilyShared {
        visible: !root.showsDrafts
        screen: root.screen
        split: root.split
    }
    CloudFamilyDraftList {
        visible: root.showsDrafts
        screen: root.screen
    }
}
