import QtQuick
import QtQuick.Layouts
import Tandri

// Which of the uploads are shown, and what can be done with all of them.
Column {
    id: root

    required property CloudUploadQueueScreenState screen

    Layout.fillWidth: true
    spacing: 12

    TandriSectionHeader {
        width: parent.width
        bottomPadding: 0
        title: qsTr("任务")
    }
    TandriSelect {
        width: parent.width
        visible: options.length > 0
        label: qsTr("宝宝")
        options: root.screen.babies
        value: root.screen.baby
        onChanged: id => root.screen.baby = id
    }
    TandriSegmentedButton {
        width: parent.width
        options: [
            { value: CloudUploadQueueScreenState.All, label: qsTr("全部") },
            { value: CloudUploadQueueScreenState.Waiting, label: qsTr("待上传") },
            { value: CloudUploadQueueScreenState.NeedAttention, label: qsTr("待处理") }
        ]
        selected: root.screen.filter
        onChosen: filter => root.screen.filter = filter
    }
    TandriGroup {
        width: parent.width

        TandriSwitchListTile {
            width: parent.width
            title: qsTr("显示已完成记录")
            value: root.screen.showsFinished
            onChanged: on => root.screen.showsFinished = on
        }
    }
    Flow {
        width: parent.width
        spacing: 12

        TandriFilledButton {
            visible: root.screen.running
            enabled: !root.screen.stopping
            icon.name: "pause"
            text: root.screen.stopping ? qsTr("正在停止") : qsTr("全部暂停")
            onClicked: root.screen.pauseAll()
        }
        TandriFilledButton {
            visible: !root.screen.running && root.screen.continuable > 0
            enabled: !root.screen.working
            icon.name: "upload"
            text: AppText.fill(qsTr("继续 {0} 项"), [root.screen.continuable])
            onClicked: root.screen.continueAll()
        }
        TandriTextButton {
            visible: root.screen.cleanable
            enabled: !root.screen.running && !root.screen.working
            icon.name: "cleaning_services"
            text: qsTr("清理已保存暂存")
            onClicked: root.screen.clean()
        }
    }
    LiveText {
        width: parent.width
        visible: text
        text: root.screen.message
        size: 13
        lineFactor: 1.5
        color: Theme.palette.textMuted
    }
}
