pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudUploadQueueScreenState screen

    shows: screen

    TandriPage {
        anchors.fill: parent
        title: qsTr("上传管理")
        loads: root.screen
        loadError: qsTr("暂时无法读取上传任务")
        retryLabel: qsTr("重新读取上传任务")
        hasRefresh: true
        onRefresh: root.screen.refresh()
        actions: TandriIconButton {
            enabled: !root.screen.working
            icon.name: "refresh"
            tooltip: qsTr("刷新上传管理")
            onClicked: root.screen.refresh()
        }

        CloudUploadOverview { screen: root.screen }
        CloudUploadFilters { screen: root.screen }
        TandriGroup {
            Layout.topMargin: 16
            visible: root.screen.uploads.count === 0

            TandriRow {
                leading: TandriIconTile { icon: "cloud_done" }
                title: qsTr("这里暂时没有上传任务。")
            }
        }
        LazyColumn {
            Layout.fillWidth: true
            model: root.screen.uploads
            delegate: CloudUploadTile { screen: root.screen }
        }
    }
}
