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
        title: qsTr("日记")
        maxWidth: 680
        spacing: 12
        loads: root.screen
        loadError: qsTr("暂时无法读取同步状态")

        TandriText {
            Layout.fillWidth: true
            Layout.topMargin: 24
            visible: !root.screen.known
            text: qsTr("这条日记已不在此空间")
            horizontalAlignment: Text.AlignHCenter
        }
        TandriFilledButton {
            visible: root.screen.conflicting
            icon.name: "compare_arrows"
            text: qsTr("对照两份修改")
            onClicked: root.screen.compare()
        }
        TandriFilledButton {
            visible: root.screen.missing
            icon.name: "note_add"
            text: qsTr("另存为新日记")
            onClicked: root.screen.saveAsNew()
        }
        JournalReadingContent {
            visible: root.screen.known
            dateLabel: root.screen.date
            metaLabel: root.screen.status
            milestone: root.screen.milestone
            body: root.screen.body
            media: root.screen.media.ids
            mediaView: CloudInlineMediaCard { media: root.screen.media }
            onOpenLink: address => root.screen.openAddress(address)
        }
        CloudAIAttributionView {
            Layout.fillWidth: true
            attribution: root.screen.attribution
        }
    }
}
