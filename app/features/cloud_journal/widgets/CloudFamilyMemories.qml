pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The list side of a family's journal.
TandriPage {
    id: root

    required property CloudFamilyJournalScreenState screen
    property bool split: false // it stands beside what is read

    readonly property bool showsDrafts: screen.view === CloudFamilyJournalScreenState.Drafts

    title: qsTr("家庭回忆")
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
            onClicked: root.showsDrafts ? root.screen.retry() : root.screen.refresh()
        }
    ]
    floatingButton: TandriFloatingButton {
        visible: !root.split && root.screen.canWrite
        enabled: !root.screen.working
        icon.name: "add"
        tooltip: qsTr("写家庭日记")
        onClicked: root.screen.write()
    }

    PillChoices {
        options: [
            { value: CloudFamilyJournalScreenState.Shared, label: qsTr("已分享") },
            { value: CloudFamilyJournalScreenState.Drafts, label: qsTr("我的草稿") }
        ]
        selected: root.screen.view
        onChosen: view => root.screen.view = view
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
