pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudExportScreenState screen

    shows: screen

    TandriPage {
        id: page
        anchors.fill: parent
        title: qsTr("导出成长记录")
        hasRefresh: true
        refreshing: root.screen.working
        onRefresh: root.screen.refresh()
        actions: TandriIconButton {
            enabled: !root.screen.working
            icon.name: "refresh"
            tooltip: qsTr("刷新导出状态")
            onClicked: root.screen.refresh()
        }

        Connections {
            target: root.screen
            function onRefused(): void { page.scrollTo(head) } // why stands under it
            function onCreated(): void { page.scrollTo(mine) } // else nothing seems to have happened
        }
        TandriCompactHeader {
            id: head
            eyebrow: qsTr("导出成长记录")
            title: qsTr("珍藏这一程")
            subtitle: qsTr("本人已同步的成长记录")
            cardColor: Theme.palette.secondarySoft
        }
        Item { // keeps its place: what is below must not move under the mouse
            Layout.fillWidth: true
            implicitHeight: 14

            TandriProgress {
                y: 8
                width: parent.width
                visible: root.screen.working && !root.screen.downloading
                semanticLabel: qsTr("正在核对导出")
            }
        }
        CloudExportNotice {
            failure: true
            text: root.screen.failure
        }
        CloudExportNotice {
            text: !root.screen.known ? qsTr("导出服务待核对") : !root.screen.offered ? qsTr("此服务器尚未开启成长记录导出") : ""
        }
        CloudExportForm {
            visible: root.screen.offered
            screen: root.screen
        }

        TandriSectionHeader {
            id: mine
            title: qsTr("我的导出")
        }
        TandriGroup {
            visible: root.screen.exports.count === 0

            TandriRow {
                leading: TandriIconTile { icon: "inventory_2" }
                title: qsTr("还没有导出任务")
            }
        }
        LazyColumn {
            Layout.fillWidth: true
            model: root.screen.exports
            delegate: CloudExportCard { screen: root.screen }
        }
        TandriTextButton {
            visible: root.screen.hasEarlier
            enabled: !root.screen.working
            text: qsTr("更早的导出")
            onClicked: root.screen.showEarlier()
        }
    }
}
