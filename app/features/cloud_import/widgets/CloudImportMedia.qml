import QtQuick
import QtQuick.Layouts
import Tandri

// The photos and videos of what is copied: how they get into the cloud, and how many are still to go.
Column {
    id: root

    required property CloudImportScreenState screen

    Layout.fillWidth: true

    TandriSectionHeader {
        width: parent.width
        title: qsTr("影像迁移")
    }
    TandriGroup {
        width: parent.width

        TandriRow {
            enabled: PlatformCapabilities.cloudMediaUpload && root.screen.waiting > 0 && !root.screen.working
            leading: TandriIconTile { icon: "upload" }
            title: qsTr("继续影像迁移并完成上传")
            subtitle: qsTr("含影像的记录会先保存为待迁移草稿。准备和上传全部附件后才发布；中断后可继续。")
            tappable: true
            onTap: root.screen.continueMedia()
        }
        CloudUploadQueueLink { scope: root.screen.scope }
    }
    TandriTextButton {
        visible: root.screen.preparing
        text: qsTr("停止准备")
        onClicked: root.screen.stop()
    }
    TandriFootnote {
        width: parent.width
        visible: root.screen.waiting > 0
        text: AppText.fill(qsTr("{0} 条记录还在等照片或视频上传；原记录都在本机。"), [root.screen.waiting])
    }
    TandriFootnote {
        width: parent.width
        visible: !PlatformCapabilities.cloudMediaUpload
        text: PlatformCapabilities.mediaUploadUnavailable
    }
}
