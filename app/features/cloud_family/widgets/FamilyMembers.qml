pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Who belongs to a family. Everybody says what they are called there, its owner can do more.
ColumnLayout {
    id: root

    required property CloudFamilyDetailScreenState screen

    Layout.fillWidth: true
    spacing: 0

    TandriSectionHeader { title: qsTr("家庭成员") }
    FamilyLoading {
        load: root.screen.readingMembers
        label: qsTr("正在读取家庭成员")
        onRetry: root.screen.readMembersAgain()
    }
    TandriGroup {
        visible: root.screen.readingMembers.done
        enabled: visible

        LazyColumn {
            width: parent.width
            model: root.screen.members

            delegate: LazyRow { // { id, title, details, owner, own }
                id: member

                leading: TandriIconTile { icon: member.row.owner ? "admin_panel_settings" : "person" }
                title: row.title
                subtitle: row.details
                trailing: row.own ? edit : root.screen.owner ? menu : null

                TandriIconButton {
                    id: edit
                    visible: member.row.own
                    enabled: !root.screen.working
                    icon.name: "edit"
                    tooltip: qsTr("编辑我的称呼")
                    onClicked: root.screen.editProfile()
                }
                TandriPopupMenuButton {
                    id: menu
                    visible: !member.row.own && root.screen.owner
                    enabled: !root.screen.working
                    tooltip: qsTr("管理成员")
                    current: member.row.title
                    options: [
                        { value: "role", label: qsTr("调整权限"), icon: "manage_accounts" },
                        { value: "transfer", label: qsTr("移交管理权"), icon: "swap_horiz" },
                        { value: "remove", label: qsTr("移除成员"), icon: "person_remove" }
                    ]
                    onChosen: value => {
                        if (value === "role")
                            root.screen.changeRole(member.row.id)
                        else if (value === "transfer")
                            root.screen.handOver(member.row.id)
                        else
                            root.screen.removeMember(member.row.id)
                    }
                }
            }
        }
    }
}
