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
        TandriText {
            Layout.fillWidth: true
            visible: root.screen.known
            text: root.screen.title
            textStyle: TextStyle.HeadlineSmall
            Accessible.role: Accessible.Heading
        }
        TandriText {
            Layout.fillWidth: true
            visible: root.screen.known
            text: root.screen.status
            size: 13
            color: Theme.palette.textMuted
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
        SelectableText {
            Layout.fillWidth: true
            visible: text
            text: root.screen.body
            size: 15
        }
        TandriText {
            Layout.fillWidth: true
            visible: text
            text: root.screen.media
            size: 12.5
            color: Theme.palette.textMuted
        }
        CloudAIAttributionView {
            Layout.fillWidth: true
            attribution: root.screen.attribution
        }
    }
}
