pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudCareRecordsScreenState screen

    shows: screen

    component Count: HeroStat {
        property int count
        value: count < 0 ? "—" : AppText.fill(qsTr("{0} 条"), [count])
    }

    TandriPage {
        id: page
        anchors.fill: parent
        title: qsTr("云端照护")
        loads: root.screen
        loadError: qsTr("暂时无法读取云端记录")
        hasRefresh: true
        refreshing: root.screen.reading
        onRefresh: root.screen.refresh()
        actions: Row {
            TandriIconButton {
                enabled: !root.screen.working
                icon.name: "history"
                tooltip: qsTr("核对恢复历史")
                onClicked: root.screen.checkRecovery()
            }
            TandriIconButton {
                enabled: root.screen.records.count > 0
                busy: root.screen.working
                icon.name: "download"
                tooltip: qsTr("保存到本机")
                onClicked: root.screen.saveHere()
            }
            TandriIconButton {
                icon.name: "refresh"
                tooltip: qsTr("刷新云端记录")
                onClicked: root.screen.refresh()
            }
        }

        Connections { // what has come of it stands at the top
            target: root.screen
            function onEnded(): void { page.columnView.contentY = 0 }
        }
        TandriCompactHeader {
            eyebrow: qsTr("云端照护")
            title: root.screen.babyName
            subtitle: qsTr("日常的照护，都有记录。")
            cardColor: Theme.palette.secondarySoft
            footer: HeroStatRow {
                Count {
                    label: qsTr("照护记录")
                    count: root.screen.kept
                }
                Count {
                    label: qsTr("已删除")
                    count: root.screen.deleted
                }
                Count {
                    label: qsTr("待核对")
                    count: root.screen.toCheck
                }
            }
        }
        LiveText {
            Layout.fillWidth: true
            Layout.topMargin: 12
            visible: text
            text: root.screen.notice
            size: 13
            lineFactor: 1.5
            color: Theme.palette.textMuted
        }
        CloudCareConflicts { screen: root.screen }

        TandriSectionHeader {
            visible: root.screen.records.count === 0
            title: qsTr("照护记录")
        }
        TandriGroup {
            visible: root.screen.records.count === 0

            TandriRow {
                leading: TandriIconTile { icon: "cloud" }
                title: qsTr("这个宝宝还没有云端照护记录")
            }
        }
        LazyColumn {
            Layout.fillWidth: true
            model: root.screen.records
            delegate: CloudCareRecordTile {}
        }
    }
}
