pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// How the memories of this machine get into the cloud, and the backups that were made before they did.
Column {
    id: root

    required property CloudSyncScreenState screen

    Layout.fillWidth: true
    visible: history.babies.count + history.backups.count > 0

    CloudHistory { id: history }

    TandriSectionHeader {
        width: parent.width
        title: qsTr("本机记录与备份")
    }
    TandriGroup {
        width: parent.width

        LazyColumn {
            width: parent.width
            visible: history.babies.count > 0
            model: history.babies

            delegate: LazyRow { // { id, name }
                enabled: root.screen.enabled
                leading: TandriIconTile { icon: "content_copy" }
                title: AppText.fill(qsTr("迁入本机成长记录到 {0}"), [row.name])
                subtitle: qsTr("先预览和备份；原记录保留不动")
                tappable: true
                onTap: history.open(row.id, row.name)
            }
        }
        LazyColumn {
            width: parent.width
            visible: history.backups.count > 0
            model: history.backups

            delegate: LazyRow { // { id, entries, date }
                id: backup

                leading: TandriIconTile { icon: "inventory_2" }
                title: AppText.fill(qsTr("迁移前备份 · {0} 条"), [row.entries])
                subtitle: row.date
                trailing: TandriIconButton {
                    icon.name: "share"
                    tooltip: qsTr("导出此备份")
                    Accessible.description: backup.title + " " + backup.subtitle
                    onClicked: history.exportBackup(backup.row.id)
                }
            }
        }
    }
}
