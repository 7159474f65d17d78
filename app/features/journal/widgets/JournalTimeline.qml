pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The list side of the journal: all saved entries, day by day or as a wall, and the way to a new one.
TandriPage {
    id: root

    required property JournalScreenState screen
    property bool split: false // it stands beside what is read

    readonly property bool isWall: screen.view === JournalScreenState.Wall && screen.total > 0

    title: screen.title
    titleItem: title ? null : wordmark
    bottomPadding: 100 // the button covers no entry
    hasRefresh: true
    onRefresh: screen.retry()

    readonly property Item wordmark: TandriWordmark { compact: true }

    actions: [
        TandriIconButton {
            visible: root.split
            icon.name: "add"
            tooltip: qsTr("写成长记录")
            onClicked: root.screen.write()
        },
        TandriIconButton {
            icon.name: "edit_note"
            tooltip: qsTr("草稿箱")
            onClicked: root.screen.openDrafts()
        }
    ]
    floatingButton: TandriFloatingButton {
        visible: !root.split
        icon.name: "add"
        tooltip: qsTr("写成长记录")
        onClicked: root.screen.write()
    }

    TandriMemoryOverview {
        Layout.fillWidth: true
        split: root.split
        title: AppText.fill(qsTr("{0}的成长"), [root.screen.babyName])
        subtitle: qsTr("把小日常，岚栖收藏。")
        narrowHeader: TandriCompactHeader {
            cardColor: "#f7e8ec"
            eyebrow: qsTr("岚栖回忆")
            title: AppText.fill(qsTr("{0}的成长"), [root.screen.babyName])
            subtitle: qsTr("把小日常，岚栖收藏。")
            footer: HeroStatRow {
                HeroStat {
                    label: qsTr("本月")
                    value: AppText.fill(qsTr("{0} 篇"), [root.screen.thisMonth])
                }
                HeroStat {
                    label: qsTr("照片")
                    value: AppText.fill(qsTr("{0} 张"), [root.screen.photos])
                }
                HeroStat {
                    label: qsTr("里程碑")
                    value: AppText.fill(qsTr("{0} 个"), [root.screen.milestones])
                }
            }
        }
    }
    TandriGroup {
        Layout.topMargin: 12
        visible: root.screen.drafts > 0 || root.screen.draftsUnread

        TandriRow {
            visible: root.screen.drafts > 0
            leading: TandriIconTile { icon: "edit_note" }
            title: AppText.fill(qsTr("{0} 份未完成草稿"), [root.screen.drafts])
            tappable: true
            onTap: root.screen.openDrafts()
        }
        TandriRow {
            visible: root.screen.draftsUnread
            leading: TandriIconTile { icon: "refresh" }
            title: qsTr("草稿未能读取，重试")
            tappable: true
            onTap: root.screen.retry()
        }
    }
    JournalSearchField {
        Layout.topMargin: 16
        text: root.screen.search
        onChanged: text => root.screen.search = text
    }
    PillChoices {
        Layout.topMargin: 12
        bottomPadding: 0
        options: [
            { value: JournalScreenState.All, label: qsTr("全部") },
            { value: JournalScreenState.Diary, label: qsTr("日记") },
            { value: JournalScreenState.Photos, label: qsTr("照片") },
            { value: JournalScreenState.Videos, label: qsTr("视频") },
            { value: JournalScreenState.Milestones, label: qsTr("里程碑") }
        ]
        selected: root.screen.filter
        onChosen: filter => root.screen.filter = filter
    }
    PillChoices {
        Layout.topMargin: 12
        bottomPadding: 0
        visible: root.screen.total > 0
        options: [
            { value: JournalScreenState.Timeline, label: qsTr("列表视图"), icon: "view_agenda" },
            { value: JournalScreenState.Wall, label: qsTr("月历墙"), icon: "calendar_month" }
        ]
        selected: root.screen.view
        onChosen: view => root.screen.view = view

        TandriActionChip {
            visible: !root.isWall
            width: Math.min(implicitWidth, parent.width)
            icon.name: "auto_stories"
            text: qsTr("月度纪念册")
            onClicked: root.screen.openKeepsake()
        }
    }

    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: text !== ""
        text: root.screen.elsewhere
        size: 13
        color: Theme.palette.textMuted
    }
    TandriLoading { visible: root.screen.loading }
    TandriTextButton {
        Layout.alignment: Qt.AlignHCenter
        Layout.topMargin: 12
        visible: root.screen.unread
        icon.name: "refresh"
        text: qsTr("记录未能读取，点击重试")
        onClicked: root.screen.retry()
    }
    JournalCalendarWall {
        Layout.topMargin: 16
        visible: root.isWall
        calendar: root.screen.calendar
        selected: root.screen.selected
        onTurn: month => root.screen.showOnWall(month)
        onOpenEntry: id => root.screen.select(id)
        onCreateOn: day => root.screen.writeOn(day)
        hasKeepsake: true
        onOpenKeepsake: root.screen.openKeepsake()
    }
    JournalBrowseHeading {
        Layout.topMargin: 12
        Layout.bottomMargin: 8
        visible: !root.isWall && root.screen.total > 0
        title: qsTr("时间线")
        count: root.screen.entries.count
        month: root.screen.month
        months: root.screen.months
        narrowed: root.screen.narrowed
        onMonthChosen: month => root.screen.month = month
        onClear: root.screen.showAll()
    }
    JournalNoMatches {
        visible: !root.isWall && root.screen.total > 0 && root.screen.entries.count === 0
        onShowAll: root.screen.showAll()
    }
    LazyColumn {
        Layout.fillWidth: true
        visible: !root.isWall
        model: root.screen.entries
        Keys.onUpPressed: event => event.accepted = moveFocus(-1)
        Keys.onDownPressed: event => event.accepted = moveFocus(1)

        delegate: JournalEntryCard {
            selected: row.id === root.screen.selected
            onTap: root.screen.select(row.id)
            Keys.onDeletePressed: event => { if (!event.isAutoRepeat) root.screen.remove(row.id) }
        }
    }
    Column {
        Layout.fillWidth: true
        Layout.topMargin: 24
        visible: root.screen.total === 0 && !root.screen.loading && !root.screen.unread
        spacing: 16

        TandriNightArt {
            anchors.horizontalCenter: parent.horizontalCenter
            height: 180
            source: "qrc:/assets/illustrations/tandri_daily_journal.png"
        }
        TandriText {
            width: parent.width
            visible: root.screen.elsewhere === ""
            text: qsTr("第一段回忆，从今天开始")
            size: 17
            weight: 600
            horizontalAlignment: Text.AlignHCenter
        }
        TandriFilledButton {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(implicitWidth, parent.width)
            icon.name: "edit"
            text: qsTr("写一条记录")
            onClicked: root.screen.write()
        }
    }
}
