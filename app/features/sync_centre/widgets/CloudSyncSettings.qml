import QtQuick
import QtQuick.Layouts
import Tandri

// What may leave this machine.
Column {
    id: root

    required property CloudSyncScreenState screen

    Layout.fillWidth: true

    TandriSectionHeader {
        width: parent.width
        title: qsTr("同步设置")
    }
    TandriGroup {
        width: parent.width

        SwitchRow {
            icon.name: "cloud_sync"
            title: qsTr("云端同步")
            subtitle: root.screen.bound ? qsTr("记录、影像与照护设置自动同步；暂停后仍可在本机保存") : qsTr("仅同步云端空间；本机旧记录需单独选择")
            value: root.screen.enabled
            onChanged: on => root.screen.setEnabled(on)
        }
        SwitchRow {
            leading: TandriIconTile {
                icon: "favorite"
                tint: Theme.palette.primarySoft
                foreground: Theme.palette.primary
            }
            title: qsTr("妈妈日记单独授权")
            subtitle: qsTr("仅本人可见，不包含妈妈照护记录")
            value: root.screen.motherConsent
            onChanged: given => root.screen.setMotherConsent(given)
        }
        TandriRow {
            visible: root.screen.bound
            leading: TandriIconTile { icon: "tune" }
            title: qsTr("档案与照护设置同步")
            subtitle: qsTr("医院、日期、提醒设置与冲突核对")
            tappable: true
            onTap: root.screen.openPreferences()
        }
        CloudUploadQueueLink { scope: root.screen.scope }
    }
}
