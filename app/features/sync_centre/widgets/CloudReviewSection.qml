pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The entries that wait for the user: changed in two places, or refused by the service.
Column {
    id: root

    required property CloudSyncScreenState screen

    function takeFocus() {
        const row = settings.visible ? settings : care.visible ? care : null
        if (row)
            row.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
        else
            list.moveFocus(1)
    }

    visible: screen.entriesToCheck.count > 0 || screen.careToCheck > 0 || screen.settingsToCheck
    Layout.fillWidth: true

    TandriSectionHeader {
        width: parent.width
        title: qsTr("需要核对")
    }
    TandriGroup {
        width: parent.width

        TandriRow {
            id: settings
            visible: root.screen.settingsToCheck
            leading: TandriIconTile { icon: "tune" }
            title: qsTr("档案与照护设置同步")
            subtitle: qsTr("有两份修改，待确认")
            tappable: true
            onTap: root.screen.openPreferences()
        }
        TandriRow {
            id: care
            visible: root.screen.careToCheck > 0
            leading: TandriIconTile { icon: "info" }
            title: qsTr("照护记录")
            subtitle: AppText.fill(qsTr("{0} 条需要核对"), [root.screen.careToCheck])
            tappable: true
            onTap: root.screen.openCareRecords()
        }
        LazyColumn {
            id: list
            width: parent.width
            model: root.screen.entriesToCheck

            delegate: LazyRow { // { id, title, details }
                leading: TandriIconTile { icon: "info" }
                title: row.title
                titleMaxLines: 2
                subtitle: row.details
                tappable: true
                onTap: root.screen.openEntry(row.id)
            }
        }
    }
}
