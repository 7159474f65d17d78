pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// What a family reads together.
ColumnLayout {
    id: root

    required property CloudFamilyJournalScreenState screen
    property bool split: false

    readonly property string welcome: screen.canWrite ? qsTr("一起留住小日常。") : qsTr("只读 · 看见家人分享的回忆")
    readonly property var audiences: [
        { value: CloudFamilyJournalScreenState.Everybody, label: qsTr("全部范围") },
        { value: CloudFamilyJournalScreenState.WholeFamily, label: qsTr("全家可见") },
        { value: CloudFamilyJournalScreenState.SomeMembers, label: qsTr("指定成员") }
    ]

    spacing: 0

    component Filter: TandriPopupMenuButton {
        id: filter

        property string symbol

        inline: true
        current: options.find(option => option.value === value)?.label ?? ""
        child: ButtonLabel {
            icon: filter.symbol
            text: filter.current
            size: 13
            weight: 600
            color: Theme.palette.primary
            iconColor: color
        }
    }

    FamilyLoading {
        visible: load.running || load.failure && root.screen.member
        load: root.screen.readingFamily
        label: qsTr("正在读取家庭回忆")
        onRetry: root.screen.refresh()
    }
    ColumnLayout {
        visible: !root.screen.readingFamily.running && !root.screen.member
        spacing: 12

        StageHero {
            eyebrow: qsTr("家庭回忆")
            title: qsTr("暂时无法打开家庭回忆")
            subtitle: qsTr("请重新读取，或返回家庭页核对成员身份。")
            illustration: "assets/illustrations/tandri_memory_book.png"
        }
        TandriFilledButton {
            icon.name: "refresh"
            text: qsTr("重新读取")
            onClicked: root.screen.refresh()
        }
        TandriTextButton {
            text: qsTr("返回家庭")
            onClicked: root.screen.close()
        }
    }
    ColumnLayout {
        visible: root.screen.member
        spacing: 0

        TandriMemoryOverview {
            Layout.fillWidth: true
            split: root.split
            title: root.screen.name
            subtitle: root.welcome
            narrowHeader: TandriCompactHeader {
                eyebrow: qsTr("家庭回忆")
                title: root.screen.name
                subtitle: root.welcome
            }
        }
        TandriFootnote { text: qsTr("这里只显示这个家庭已读取的分享记录。私密日记和妈妈日记留在各自的空间。") }
        JournalSearchField {
            Layout.topMargin: 12
            text: root.screen.browse.search
            onChanged: text => root.screen.browse.search = text
        }
        Flow {
            Layout.fillWidth: true
            Layout.topMargin: 8
            spacing: 8

            Filter {
                tooltip: qsTr("按作者筛选")
                symbol: "person"
                options: root.screen.authors
                value: root.screen.author
                onChosen: id => root.screen.author = id
            }
            Filter {
                tooltip: qsTr("按可见范围筛选")
                symbol: "visibility"
                options: root.audiences
                value: root.screen.audience
                onChosen: audience => root.screen.audience = audience
            }
        }
        JournalBrowseHeading {
            Layout.topMargin: 8
            Layout.bottomMargin: 8
            title: qsTr("分享的回忆")
            count: root.screen.items.count
            month: root.screen.browse.month
            months: root.screen.browse.months
            narrowed: root.screen.narrowed
            onMonthChosen: month => root.screen.browse.month = month
            onClear: root.screen.showAll()
        }
        JournalNoMatches {
            visible: root.screen.items.count === 0 && root.screen.narrowed
            onShowAll: root.screen.showAll()
        }
        CloudFamilyNothing {
            visible: root.screen.items.count === 0 && !root.screen.narrowed
            title: qsTr("还没有分享到这里的回忆")
            details: root.screen.canWrite ? qsTr("写一篇家庭日记，或将已有日记分享到这个家庭。")
                : qsTr("家人分享后，会显示在这里。")
        }
        LazyColumn {
            Layout.fillWidth: true
            model: root.screen.items
            Keys.onUpPressed: event => event.accepted = moveFocus(-1)
            Keys.onDownPressed: event => event.accepted = moveFocus(1)

            delegate: CloudEntryRow {
                titleMaxLines: 3
                selected: row.id === root.screen.selected
                onTap: root.screen.select(row.id)
            }
        }
    }
}
