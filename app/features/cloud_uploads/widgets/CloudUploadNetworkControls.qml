import Tandri

// Over which networks photos and videos travel. This platform sends none, and says so.
TandriRow {
    leading: TandriIconTile { icon: "network_check" }
    title: PlatformCapabilities.mediaUploadUnavailable
    titleSize: 13
    titleWeight: 400
}
