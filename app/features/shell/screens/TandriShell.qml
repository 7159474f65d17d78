import QtQuick
import QtQuick.Layouts
import Tandri

FocusScope {
    id: root

    required property TandriShellState screen

    ScreenView {
        anchors.fill: parent
        visible: screen !== null
        screen: root.screen.onboarding
        focus: visible
    }
    AdaptiveScaffold {
        anchors.fill: parent
        visible: root.screen.tab >= 0
        focus: visible
        selectedIndex: root.screen.tab
        destinations: [
            { label: qsTr("今天"), icon: "wb_sunny" },
            { label: qsTr("记录"), icon: "list_alt" },
            { label: qsTr("回忆"), icon: "menu_book" },
            { label: qsTr("圈子"), icon: "forum" },
            { label: qsTr("我的"), icon: "person" }
        ]
        onChosen: index => root.screen.selectTab(index)

        ColumnLayout {
            anchors.fill: parent
            spacing: 0

            TandriLiveTimerCapsule {
                Layout.fillWidth: true
                Layout.preferredHeight: implicitHeight // also when it is none
                tab: root.screen.tab
            }
            RetainedTabView {
                Layout.fillWidth: true
                Layout.fillHeight: true
                focus: true
                index: root.screen.tab
                count: root.screen.tab < 0 ? 0 : 5
                key: root.screen.pageKey
                page: index => root.screen.page(index)
            }
            CloudSyncStatusBar { Layout.fillWidth: true }
            KickReminderFeedback { Layout.fillWidth: true }
        }
    }
    MouseArea { // the rest of a double tap must not press what has come up under the finger
        anchors.fill: parent
        visible: root.screen.tapped
    }
    TandriSpinner {
        anchors.centerIn: parent
        visible: root.screen.loading
    }
    TandriTextButton {
        anchors.centerIn: parent
        visible: root.screen.failed
        icon.name: "refresh"
        text: qsTr("未能打开本机空间，重试")
        onClicked: root.screen.retry()
    }
}
