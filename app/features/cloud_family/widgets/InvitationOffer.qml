import QtQuick
import QtQuick.Layouts
import Tandri

// What an invitation offers, before it is accepted.
ColumnLayout {
    id: root

    required property CloudFamilyJoinScreenState screen
    readonly property var offer: screen.offer // { role, details, care }

    Layout.fillWidth: true
    spacing: 0

    TandriSectionHeader { title: qsTr("邀请详情") }
    TandriGroup {
        TandriRow {
            leading: TandriIconTile { icon: "badge" }
            title: root.offer.role ?? ""
            subtitle: root.offer.details ?? ""
        }
        TandriRow {
            enabled: root.screen.ready
            leading: TandriIconTile { icon: "verified" }
            title: qsTr("口令已核对")
            subtitle: qsTr("更换口令后需要重新核对。")
            tappable: true
            onTap: root.screen.goBack()
        }
    }
    TandriFootnote {
        visible: root.offer.care ?? false
        text: qsTr("邀请包含照护授权；照护数据的云同步尚未启用。")
    }
    TandriFootnote { text: qsTr("妈妈日记和健康记录不共享。本机旧记录不会自动上传，也不会替换你自己的宝宝档案。") }
}
