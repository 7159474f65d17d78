import QtQuick
import QtQuick.Layouts
import Tandri

// What the owner of a family does with invitations.
ColumnLayout {
    id: root

    required property CloudFamilyDetailScreenState screen

    Layout.fillWidth: true
    spacing: 0

    TandriSectionHeader { title: qsTr("邀请与管理") }
    TandriGroup {
        TandriRow {
            enabled: !root.screen.working
            leading: TandriIconTile { icon: "person_add" }
            title: qsTr("邀请家人")
            subtitle: qsTr("邀请口令仅可使用一次，24 小时内有效。")
            tappable: true
            onTap: root.screen.invite()
        }
        TandriRow {
            leading: TandriIconTile { icon: "mail" }
            title: qsTr("管理邀请")
            tappable: true
            onTap: root.screen.openInvites()
        }
    }
}
