import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudJournalEditorScreenState screen

    shows: screen

    TandriPage {
        anchors.fill: parent
        title: qsTr("云端草稿")
        maxWidth: 680
        spacing: 12
        loads: root.screen
        loadError: qsTr("暂时无法读取同步状态")

        TandriText {
            Layout.fillWidth: true
            Layout.topMargin: 24
            visible: !root.screen.known
            text: qsTr("这份草稿已不在此设备")
            horizontalAlignment: Text.AlignHCenter
        }
        TandriText {
            Layout.fillWidth: true
            visible: root.screen.known
            text: root.screen.title
            textStyle: TextStyle.HeadlineSmall
            Accessible.role: Accessible.Heading
        }
        SelectableText {
            Layout.fillWidth: true
            visible: text
            text: root.screen.body
            size: 15
        }
    }
}
