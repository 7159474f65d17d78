import QtQuick
import QtQuick.Layouts
import Tandri

// The settings while there is nothing to choose.
Column {
    id: root

    required property bool missing // the cloud no longer has them

    Layout.fillWidth: true

    TandriSectionHeader {
        width: parent.width
        title: qsTr("同步状态")
    }
    TandriGroup {
        width: parent.width
        tint: root.missing ? Theme.palette.primarySoft : "#fffefc"

        TandriRow {
            leading: TandriIconTile { icon: root.missing ? "sync_problem" : "check" }
            title: root.missing ? qsTr("本机设置仍保留") : qsTr("没有待处理的设置冲突")
            subtitle: root.missing
                ? qsTr("云端设置已删除或历史发生变化，本机设置仍保留。已停止重传，请先核对账户恢复情况。")
                : qsTr("没有待处理的设置冲突。宝宝档案、医院联系方式和照护提醒设置随云端模式自动同步。")
        }
    }
}
