pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudJournalDetailScreenState screen

    shows: screen

    TandriPage {
        anchors.fill: parent
        focus: true
        title: qsTr("成长记录")
        maxWidth: 680
        spacing: 12
        loads: root.screen
        loadError: qsTr("暂时无法读取云端空间")
        leading: root.screen.inPane ? back : null
        actions: TandriIconButton {
            visible: root.screen.editable
            icon.name: "edit"
            tooltip: qsTr("编辑记录")
            onClicked: root.screen.edit()
        }

        TandriIconButton {
            id: back
            visible: root.screen.inPane
            icon.name: "arrow_back"
            foreground: Theme.palette.text
            tooltip: qsTr("返回回忆")
            onClicked: root.screen.leave()
        }
        ColumnLayout {
            visible: !root.screen.known
            spacing: 16

            StageHero {
                Layout.fillWidth: true
                eyebrow: qsTr("岚栖回忆")
                title: qsTr("这篇回忆暂时无法查看")
                subtitle: qsTr("记录可能已删除或撤回分享，家庭成员身份变化也会影响访问。")
                illustration: "assets/illustrations/tandri_memory_book.png"
            }
            TandriFilledButton {
                icon.name: "auto_stories"
                text: qsTr("返回回忆")
                onClicked: root.screen.leave()
            }
        }
        ColumnLayout {
            visible: root.screen.known
            spacing: 12

            JournalReadingContent {
                dateLabel: root.screen.date
                metaLabel: root.screen.about
                milestone: root.screen.milestone
                body: root.screen.body
                media: root.screen.media.ids
                mediaView: CloudInlineMediaCard { media: root.screen.media }
                onDoubleTap: root.screen.edit()
                onOpenLink: address => root.screen.openAddress(address)
            }
            TandriSectionHeader {
                Layout.fillWidth: true
                title: qsTr("保存与可见范围")
            }
            JournalVisibilityPanel {
                visibility: root.screen.visibility
                leads: !root.screen.conflicting // the sync centre would only lead back here
                onOpenSync: root.screen.openSync()
            }
            TandriFilledButton {
                visible: root.screen.mine && root.screen.conflicting
                icon.name: "compare_arrows"
                text: qsTr("对照两份修改")
                onClicked: root.screen.compare()
            }
            CloudJournalReactionStrip {
                visible: root.screen.family !== ""
                family: root.screen.family
                shared: root.screen.sharedFamily
                entry: root.screen.family ? root.screen.id : ""
            }
            JournalAudiencePreview { audience: root.screen.audience }
            TandriFootnote {
                visible: root.screen.mine && !root.screen.babyKnown
                text: qsTr("对应宝宝档案暂不可用，原内容仍保留在本机。")
            }
            TandriFootnote {
                visible: root.screen.trashed
                text: qsTr("这篇回忆在回收站中，恢复后会回到时间线。")
            }
            CloudAIAttributionView {
                Layout.fillWidth: true
                attribution: root.screen.attribution
            }
            CloudEntryActions { screen: root.screen }
        }
    }
}
