import QtQuick
import QtQuick.Layouts
import Tandri

// The care records of this machine, and what the cloud has of them.
Column {
    id: root

    required property CloudSyncScreenState screen
    readonly property bool ready: screen.enabled && !upload.running

    Layout.fillWidth: true

    CloudCareUpload { id: upload }

    TandriSectionHeader {
        width: parent.width
        title: qsTr("照护记录上云")
    }
    TandriGroup {
        width: parent.width

        TandriRow {
            enabled: root.screen.enabled
            leading: TandriIconTile { icon: "upload" }
            title: upload.running ? qsTr("正在上传照护记录") : qsTr("上传本机照护记录")
            subtitle: !upload.running && root.screen.bound
                ? qsTr("本机照护记录已绑定升级时确认的宝宝，保存后自动同步；换机时自动恢复。遇到冲突请查看并核对。")
                : !upload.running ? qsTr("选择一个自己的宝宝档案后，手动上传本机照护记录。仅保存到私密云端，不会发布到社区。")
                : upload.all === 0 ? qsTr("正在核对本机记录")
                : AppText.fill(qsTr("{0} / {1} 条。离开同步中心会停下，下次接着上传。"), [upload.done, upload.all])
            tappable: !upload.running
            footer: upload.running ? progress : upload.result ? result : null
            onTap: upload.upload()

            TandriProgress {
                id: progress
                visible: upload.running
                value: upload.all === 0 ? -1 : upload.done / upload.all
                semanticLabel: qsTr("正在上传照护记录")
            }
            LiveText {
                id: result
                visible: text
                text: upload.result
                size: 12
                lineFactor: 1.6
                color: Theme.palette.textMuted
            }
        }
        TandriRow {
            enabled: root.ready
            leading: TandriIconTile { icon: "cloud" }
            title: qsTr("查看云端照护记录")
            tappable: true
            onTap: upload.openRecords()
        }
        SwitchRow {
            visible: upload.followable && !root.screen.bound
            enabled: !upload.running
            icon.name: "autorenew"
            title: qsTr("自动同步后续照护记录")
            subtitle: qsTr("仅在应用回到前台时检查，按宝宝档案分别授权")
            value: upload.follows
            onChanged: on => upload.setFollows(on)
        }
    }
}
