import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudImportScreenState screen

    shows: screen

    component Count: HeroStat {
        property int count
        value: AppText.fill(qsTr("{0} 条"), [count])
    }

    TandriPage {
        id: page
        anchors.fill: parent
        title: qsTr("迁移预览")
        loads: root.screen
        loadError: qsTr("预览未能读取，重试")
        retryLabel: qsTr("重新预览")
        actions: TandriIconButton {
            enabled: !root.screen.working
            icon.name: "refresh"
            tooltip: qsTr("重新预览")
            onClicked: root.screen.reload()
        }
        bottomBar: root.screen.selected > 0 || root.screen.working ? bar : null

        readonly property Item bar: CloudImportBar { screen: root.screen }

        Connections { // what has come of it stands at the top
            target: root.screen
            function onEnded(): void {
                page.forceActiveFocus()
                page.columnView.contentY = 0
            }
        }
        TandriCompactHeader {
            eyebrow: qsTr("迁移预览")
            title: root.screen.babyName
            subtitle: qsTr("复制到此账户 · 仅自己可见")
            cardColor: Theme.palette.secondarySoft
            footer: HeroStatRow {
                Count {
                    label: qsTr("可选择")
                    count: root.screen.copyable
                }
                Count {
                    label: qsTr("保留原处")
                    count: root.screen.staying
                }
                Count {
                    label: qsTr("已选")
                    count: root.screen.selected
                }
            }
        }
        TandriFootnote { text: qsTr("先保存所选记录及附件的本机备份，再加入云端空间。影像会另存去除定位等元数据的处理副本，视频最长 3 分钟、最高 1920 像素，暂不支持 HDR。原记录不会删除，两处后续修改分别保存。") }
        TandriGroup {
            Layout.topMargin: 12
            visible: root.screen.result
            padding: 12

            RowLayout {
                width: parent.width
                spacing: 12

                TandriIconTile { icon: "check" }
                LiveText {
                    Layout.fillWidth: true
                    text: root.screen.result
                    weight: 600
                }
            }
        }
        CloudImportMedia { screen: root.screen }
        CloudImportList { screen: root.screen }
    }
}
