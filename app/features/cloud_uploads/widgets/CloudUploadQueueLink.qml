import Tandri

// Leads to the photos and videos that are on their way from a workspace to the cloud.
TandriRow {
    property alias scope: progress.scope

    leading: TandriIconTile { icon: "cloud_upload" }
    title: qsTr("照片与视频上传")
    subtitle: progress.text
    tappable: true
    onTap: progress.openQueue()

    CloudUploadProgress { id: progress }
}
