pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// What the user has begun to write for a family.
ColumnLayout {
    id: root

    required property CloudFamilyJournalScreenState screen

    spacing: 0

    StageHero {
        eyebrow: qsTr("我的草稿")
        title: qsTr("岚栖写下日常")
        subtitle: qsTr("留在此设备，下次接着写。")
        illustration: "assets/illustrations/tandri_memory_book.png"
    }
    TandriFootnote { text: qsTr("这里是准备分享到这个家庭的草稿。草稿中的修改尚未发布；已有日记的可见范围以上次云端确认为准。") }
    JournalSearchField {
        Layout.topMargin: 12
        text: root.screen.draftBrowse.search
        onChanged: text => root.screen.draftBrowse.search = text
    }
    JournalBrowseHeading {
        Layout.topMargin: 12
        Layout.bottomMargin: 8
        title: qsTr("待续写")
        count: root.screen.drafts.count
        month: root.screen.draftBrowse.month
        months: root.screen.draftBrowse.months
        narrowed: root.screen.draftsNarrowed
        onMonthChosen: month => root.screen.draftBrowse.month = month
        onClear: root.screen.showAllDrafts()
    }
    JournalNoMatches {
        visible: root.screen.drafts.count === 0 && root.screen.draftsNarrowed
        onShowAll: root.screen.showAllDrafts()
    }
    CloudFamilyNothing {
        visible: root.screen.drafts.count === 0 && !root.screen.draftsNarrowed
        title: qsTr("还没有家庭草稿")
        details: qsTr("写家庭日记时选择保留草稿，下次可以从这里继续。")
    }
    LazyColumn {
        Layout.fillWidth: true
        model: root.screen.drafts
        Keys.onUpPressed: event => event.accepted = moveFocus(-1)
        Keys.onDownPressed: event => event.accepted = moveFocus(1)

        delegate: CloudEntryRow {
            titleMaxLines: 3
            onTap: root.screen.openDraft(row.id)
        }
    }
}
