import QtQuick
import QtQuick.Layouts
import Tandri

// Leads to the memories that the cloud does not have, or only without their photos and videos.
Column {
    id: root

    Layout.fillWidth: true

    LocalJournal { id: journal }

    TandriGroup {
        width: parent.width

        TandriRow {
            leading: TandriIconTile { icon: "menu_book" }
            title: qsTr("本机日记")
            subtitle: journal.entries > 0 ? AppText.fill(qsTr("{0} 篇 · 照片与视频保存在这台设备"), [journal.entries])
                : qsTr("照片与视频保存在这台设备")
            tappable: true
            onTap: journal.open()
        }
    }
    TandriFootnote {
        width: parent.width
        visible: text
        text: journal.waiting
    }
}
