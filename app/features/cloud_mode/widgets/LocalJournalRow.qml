import Tandri

// Leads to the memories that the cloud does not have, or only without their photos and videos.
TandriRow {
    id: root

    LocalJournal { id: journal }

    leading: TandriIconTile { icon: "menu_book" }
    title: qsTr("本机日记")
    subtitle: journal.entries > 0 ? AppText.fill(qsTr("{0} 篇 · 照片与视频保存在这台设备"), [journal.entries])
        : qsTr("照片与视频保存在这台设备")
    tappable: true
    onTap: journal.open()
}
