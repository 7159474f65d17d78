pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The records that differ from what is on this machine: the newest of them, each to be settled by the user.
Column {
    id: root

    required property CloudCareRecordsScreenState screen

    Layout.fillWidth: true
    visible: screen.toCheck !== 0

    TandriSectionHeader {
        width: parent.width
        title: qsTr("需要核对")
    }
    TandriFootnote {
        width: parent.width
        visible: root.screen.toCheck > 0
        above: 0
        below: 10
        text: qsTr("本机记录已保留并暂停重传。恢复后请先点右上角“核对恢复历史”，再逐条确认。忽略提示只保留本机副本，不恢复上传。")
    }
    TandriGroup {
        width: parent.width
        tint: Theme.palette.tertiarySoft
        dividerIndent: 16

        TandriRow {
            visible: root.screen.toCheck < 0
            leading: TandriIconTile { icon: "sync_problem" }
            title: qsTr("待核对记录暂时无法读取")
            trailing: TandriIconButton {
                icon.name: "refresh"
                tooltip: qsTr("重新读取")
                onClicked: root.screen.refresh()
            }
        }
        LazyColumn {
            width: parent.width
            model: root.screen.conflicts

            delegate: LazyRow { // { id, title, details, offer }
                id: conflict

                title: row.title
                subtitle: row.details
                trailing: Row {
                    TandriIconButton {
                        visible: tooltip
                        enabled: !root.screen.working
                        icon.name: "download"
                        tooltip: conflict.row.offer
                        Accessible.description: conflict.title + " " + conflict.subtitle
                        onClicked: root.screen.accept(conflict.row.id)
                    }
                    TandriIconButton {
                        enabled: !root.screen.working
                        icon.name: "close"
                        tooltip: qsTr("保留本机并暂停重传")
                        Accessible.description: conflict.title + " " + conflict.subtitle
                        onClicked: root.screen.keepLocal(conflict.row.id)
                    }
                }
            }
        }
    }
    TandriFootnote {
        width: parent.width
        visible: root.screen.further > 0
        text: AppText.fill(qsTr("还有 {0} 条记录待核对"), [root.screen.further])
    }
}
