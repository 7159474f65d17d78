import QtQuick
import QtQuick.Layouts
import Tandri

// How many photos and videos wait, and what holds them up.
Column {
    id: root

    required property CloudUploadQueueScreenState screen

    component Count: HeroStat {
        property int count
        value: AppText.fill(qsTr("{0} 项"), [count])
    }

    Layout.fillWidth: true

    TandriCompactHeader {
        width: parent.width
        eyebrow: qsTr("上传管理")
        title: qsTr("影像岚栖留存")
        subtitle: qsTr("每一份回忆，都有去处。")
        cardColor: Theme.palette.secondarySoft
        footer: HeroStatRow {
            Count {
                label: qsTr("上传任务")
                count: root.screen.open
            }
            Count {
                label: qsTr("待保存日记")
                count: root.screen.ready
            }
        }
    }
    TandriFootnote {
        width: parent.width
        visible: root.screen.paused
        text: qsTr("同步已暂停，本机副本保留。")
    }
    TandriFootnote {
        width: parent.width
        visible: root.screen.recovering
        text: qsTr("正在核对云端记录，上传暂不可继续。")
    }
    TandriTextButton {
        visible: root.screen.journalFailed
        icon.name: "refresh"
        text: qsTr("重新读取日记状态")
        onClicked: root.screen.readJournal()
    }
    TandriSectionHeader {
        width: parent.width
        title: qsTr("网络")
    }
    TandriGroup {
        width: parent.width

        CloudUploadNetworkControls {}
    }
}
