import QtQuick
import QtQuick.Layouts
import Tandri

// The photos and videos of what was copied, as long as some are not in the cloud.
Column {
    id: root

    required property CloudImportScreenState screen

    Layout.fillWidth: true
    visible: screen.waiting > 0

    TandriSectionHeader {
        width: parent.width
        title: qsTr("影像迁移")
    }
    TandriFootnote {
        width: parent.width
        text: AppText.fill(qsTr("{0} 条记录还在等照片或视频上传；原记录都在本机。"), [root.screen.waiting])
    }
    TandriFootnote {
        width: parent.width
        visible: !PlatformCapabilities.cloudMediaUpload
        text: PlatformCapabilities.mediaUploadUnavailable
    }
}
