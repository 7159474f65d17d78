import QtQuick
import Tandri

// Exports the kick records for the doctor.
TandriGroup {
    id: root

    KickExport { id: kicks }

    TandriRow {
        width: parent.width
        enabled: kicks.possible && !kicks.busy
        leading: CareTile { asset: "assets/icons/baby/note.png" }
        title: qsTr("导出给医生")
        subtitle: kicks.busy ? qsTr("正在准备 PDF 和 CSV…") : qsTr("生成 PDF + CSV 并调用系统分享")
        trailing: Item {
            implicitWidth: 22
            implicitHeight: 22

            TandriSpinner {
                anchors.centerIn: parent
                visible: kicks.busy
            }
            TandriIcon {
                anchors.centerIn: parent
                visible: !kicks.busy
                name: "ios_share"
                size: 20
                color: Theme.palette.secondary
            }
        }
        tappable: true
        onTap: kicks.run(root.ScreenView.snackBars)
    }
}
