pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The list side of the cloud's journal.
TandriPage {
    id: root

    required property CloudWorkspaceScreenState screen
    property bool split: false // it stands beside what is read

    readonly property bool inTab: screen.inMemoriesTab
    readonly property bool isJournal: screen.section === CloudWorkspaceScreenState.Journal
    readonly property bool isWall: isJournal && screen.view === CloudWorkspaceScreenState.Wall && screen.total > 0
    readonly property bool hasBaby: screen.babies.length > 0
    readonly property string writeText: inTab ? qsTr("写日记") : qsTr("写云端日记")
    readonly property string pausedText: qsTr("同步已暂停 · 新修改保存在本机")

    title: inTab ? qsTr("回忆") : qsTr("云端成长")
    bottomPadding: 100 // the button covers no entry
    loads: screen
    loadError: qsTr("暂时无法读取云端空间")
    retryLabel: qsTr("重新读取空间")
    hasRefresh: true
    refreshing: screen.syncing
    onRefresh: screen.sync()

    actions: [
        TandriIconButton {
            visible: root.split && root.screen.ownsBaby
            icon.name: "add"
            tooltip: root.writeText
            onClicked: root.screen.write()
        },
        TandriIconButton {
            icon.name: "diversity_3"
            tooltip: qsTr("我的家庭")
            onClicked: root.screen.openFamilies()
        },
        TandriIconButton {
            icon.name: "cloud_sync"
            tooltip: qsTr("同步中心")
            onClicked: root.screen.openSync()
        },
        TandriIconButton {
            icon.name: "download"
            tooltip: qsTr("导出成长记录")
            onClicked: root.screen.openExports()
        }
    ]
    floatingButton: TandriFloatingButton {
        visible: !root.split && root.screen.ownsBaby
        icon.name: "add"
        tooltip: root.writeText
        onClicked: root.screen.write()
    }

    TandriMemoryOverview {
        Layout.fillWidth: true
        split: root.split
        title: root.screen.babyName || qsTr("岚栖回忆")
        subtitle: root.screen.enabled ? qsTr("把小日常，岚栖收藏。") : root.pausedText
        narrowHeader: TandriCompactHeader {
            cardColor: "#f7e8ec"
            eyebrow: root.inTab ? qsTr("岚栖回忆") : qsTr("私密成长空间")
            title: root.inTab ? AppText.fill(qsTr("{0}的成长"), [root.screen.babyName || qsTr("宝宝")])
                : root.screen.babyName || qsTr("云端成长")
            subtitle: !root.screen.enabled ? root.pausedText : root.inTab ? qsTr("把小日常，岚栖收藏。") : ""
            footer: root.inTab ? kept : root.screen.enabled ? waiting : null
        }

        HeroStatRow {
            id: kept
            visible: root.inTab

            HeroStat {
                label: qsTr("本月")
                value: AppText.fill(qsTr("{0} 篇"), [root.screen.thisMonth])
            }
            HeroStat {
                label: qsTr("影像")
                value: AppText.fill(qsTr("{0} 篇"), [root.screen.withMedia])
            }
            HeroStat {
                label: qsTr("里程碑")
                value: AppText.fill(qsTr("{0} 个"), [root.screen.milestones])
            }
        }
        HeroStatRow {
            id: waiting
            visible: !root.inTab && root.screen.enabled

            HeroStat {
                label: qsTr("待同步")
                value: AppText.fill(qsTr("{0} 条"), [root.screen.pending])
            }
            HeroStat {
                label: qsTr("待确认")
                value: AppText.fill(qsTr("{0} 条"), [root.screen.conflicts])
            }
            HeroStat {
                label: qsTr("受阻")
                value: AppText.fill(qsTr("{0} 条"), [root.screen.blocked])
            }
        }
    }
    TandriGroup {
        Layout.topMargin: 12
        visible: root.screen.families.count > 0

        Repeater {
            model: root.screen.families

            TandriRow {
                required property var row

                leading: TandriIconTile { icon: "diversity_3" }
                title: row.name
                subtitle: qsTr("查看家庭共享回忆与草稿")
                tappable: true
                onTap: root.screen.openFamily(row.id)
            }
        }
    }
    Item { // each save is synced: nothing may move under the mouse meanwhile
        Layout.fillWidth: true

        TandriProgress {
            y: 3
            width: parent.width
            visible: root.screen.syncing
            semanticLabel: qsTr("正在同步")
        }
    }
    TandriFootnote {
        Layout.topMargin: 12
        visible: text
        text: root.screen.notice
    }
    TandriSelect {
        Layout.fillWidth: true
        Layout.topMargin: 12
        visible: root.screen.babies.length > 1
        label: qsTr("宝宝")
        options: root.screen.babies
        value: root.screen.baby
        onChanged: id => root.screen.baby = id
    }
    LocalJournalSection {
        Layout.topMargin: 16
        visible: root.inTab
    }
    ColumnLayout {
        visible: !root.hasBaby
        spacing: 12

        TandriSectionHeader {
            Layout.fillWidth: true
            title: root.screen.orphans.count > 0 ? qsTr("云端宝宝档案暂不可用") : qsTr("还没有宝宝档案")
        }
        TandriFilledButton {
            icon.name: "person_add"
            text: qsTr("设置宝宝与同步")
            onClicked: root.screen.openSync()
        }
    }

    PillChoices {
        Layout.topMargin: 16
        bottomPadding: 0
        visible: root.hasBaby
        options: [
            { value: CloudWorkspaceScreenState.Journal, label: qsTr("日记"), icon: "auto_stories" },
            { value: CloudWorkspaceScreenState.Drafts, label: qsTr("草稿"), icon: "edit_note" },
            { value: CloudWorkspaceScreenState.Trash, label: qsTr("回收站"), icon: "delete" }
        ]
        selected: root.screen.section
        onChosen: section => root.screen.section = section
    }
    JournalSearchField {
        Layout.topMargin: 12
        visible: root.hasBaby
        text: root.screen.browse.search
        onChanged: text => root.screen.browse.search = text
    }
    PillChoices {
        Layout.topMargin: 12
        bottomPadding: 0
        visible: root.hasBaby && root.isJournal
        options: [
            { value: CloudWorkspaceScreenState.All, label: qsTr("全部") },
            { value: CloudWorkspaceScreenState.Diary, label: qsTr("文字") },
            { value: CloudWorkspaceScreenState.Media, label: qsTr("影像") },
            { value: CloudWorkspaceScreenState.Milestones, label: qsTr("里程碑") }
        ]
        selected: root.screen.filter
        onChosen: filter => root.screen.filter = filter
    }
    PillChoices {
        Layout.topMargin: 12
        bottomPadding: 0
        visible: root.hasBaby && root.isJournal && root.screen.total > 0
        options: [
            { value: CloudWorkspaceScreenState.Timeline, label: qsTr("列表视图"), icon: "view_agenda" },
            { value: CloudWorkspaceScreenState.Wall, label: qsTr("月历墙"), icon: "calendar_month" }
        ]
        selected: root.screen.view
        onChosen: view => root.screen.view = view
    }
    JournalBrowseHeading {
        Layout.topMargin: 12
        Layout.bottomMargin: 8
        visible: root.hasBaby && !root.isWall
        title: root.isJournal ? qsTr("时间线")
            : root.screen.section === CloudWorkspaceScreenState.Drafts ? qsTr("未完成的草稿") : qsTr("已移除的回忆")
        count: root.screen.items.count
        month: root.screen.browse.month
        months: root.screen.browse.months
        narrowed: root.screen.narrowed
        onMonthChosen: month => root.screen.browse.month = month
        onClear: root.screen.showAll()
    }
    JournalCalendarWall {
        Layout.topMargin: 16
        visible: root.hasBaby && root.isWall
        calendar: root.screen.calendar
        selected: root.screen.selected
        onTurn: month => root.screen.showOnWall(month)
        onOpenEntry: id => root.screen.select(id)
    }
    JournalNoMatches {
        visible: root.hasBaby && !root.isWall && root.screen.items.count === 0 && root.screen.narrowed
        onShowAll: root.screen.showAll()
    }
    TandriGroup {
        visible: root.hasBaby && !root.isWall && root.screen.items.count === 0 && !root.screen.narrowed
        padding: 20

        TandriText {
            width: parent.width
            text: root.isJournal ? qsTr("还没有成长记录")
                : root.screen.section === CloudWorkspaceScreenState.Drafts ? qsTr("没有未完成的草稿") : qsTr("回收站是空的")
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignHCenter
        }
    }
    LazyColumn {
        Layout.fillWidth: true
        visible: root.hasBaby && !root.isWall
        model: root.screen.items
        Keys.onUpPressed: event => event.accepted = moveFocus(-1)
        Keys.onDownPressed: event => event.accepted = moveFocus(1)

        delegate: CloudEntryRow {
            selected: row.id === root.screen.selected
            onTap: root.screen.open(row.id, row.draft ?? false)
        }
    }
    ColumnLayout {
        visible: root.screen.orphans.count > 0
        spacing: 0

        TandriSectionHeader {
            Layout.fillWidth: true
            title: qsTr("待核对的本机记录")
        }
        LazyColumn {
            Layout.fillWidth: true
            model: root.screen.orphans
            Keys.onUpPressed: event => event.accepted = moveFocus(-1)
            Keys.onDownPressed: event => event.accepted = moveFocus(1)

            delegate: CloudEntryRow {
                selected: row.id === root.screen.selected
                onTap: root.screen.open(row.id, row.draft ?? false)
            }
        }
        TandriFootnote { text: qsTr("对应宝宝档案暂不可用，原内容仍保留在本机。") }
    }
}
