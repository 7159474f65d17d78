pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The babies' profiles in the cloud.
Column {
    id: root

    required property CloudSyncScreenState screen

    Layout.fillWidth: true

    TandriSectionHeader {
        width: parent.width
        title: qsTr("宝宝档案", "several")
        trailing: TandriIconButton {
            enabled: root.screen.enabled
            icon.name: "person_add"
            tooltip: qsTr("新增云端宝宝")
            onClicked: root.screen.addBaby()
        }
    }
    TandriGroup {
        width: parent.width

        TandriRow {
            visible: root.screen.babies.count === 0
            leading: TandriIconTile { icon: "face" }
            title: qsTr("还没有云端宝宝档案")
        }
        LazyColumn {
            width: parent.width
            model: root.screen.babies

            delegate: LazyRow { // { id, name, details, refused }
                id: baby

                leading: TandriIconTile { icon: "face" }
                title: row.name
                subtitle: row.details
                trailing: row.refused ? again : null
                tappable: true
                onTap: root.screen.openBaby(row.id)

                TandriIconButton {
                    id: again
                    visible: baby.row.refused
                    enabled: !root.screen.syncing
                    icon.name: "refresh"
                    tooltip: qsTr("重试档案上传")
                    Accessible.description: baby.title
                    onClicked: {
                        nextItemInFocusChain(false).forceActiveFocus(focusReason) // it goes when it has done its work
                        root.screen.sendBabyAgain(baby.row.id)
                    }
                }
            }
        }
    }
}
