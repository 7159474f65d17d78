import QtQuick
import QtQuick.Layouts
import Tandri

// What somebody who is signed in sees and can do.
ColumnLayout {
    id: root

    required property CloudAccountScreenState screen

    spacing: 0

    TandriGroup {
        Layout.topMargin: 4
        Layout.bottomMargin: 20
        visible: root.screen.syncsAnother
        padding: 16
        divided: false

        TandriText {
            width: parent.width
            below: 16
            text: qsTr("这台设备同步的是另一个账户。请先退出登录，再登录原账户，即可继续查看和同步。本机内容仍保留。")
        }
        TandriFilledButton {
            width: parent.width
            enabled: !root.screen.busy
            icon.name: "logout"
            text: qsTr("退出登录")
            onClicked: root.screen.signOut()
        }
    }
    TandriSectionHeader {
        topPadding: 4
        title: qsTr("账户")
    }
    TandriGroup {
        TandriRow {
            leading: TandriIconTile { icon: root.screen.verified ? "verified_user" : "lock_clock" }
            title: qsTr("验证连接")
            subtitle: AppText.fill(qsTr("账户 {0}"), [root.screen.account])
            trailing: TandriIcon {
                name: "refresh"
                size: 22
                color: Theme.palette.textMuted
            }
            enabled: !root.screen.busy
            tappable: true
            onTap: root.screen.verify()
        }
        FoldingRow {
            leading: TandriIconTile { icon: "devices" }
            title: qsTr("设备与会话")
            subtitle: qsTr("可撤销其他设备的登录凭证，不显示令牌")
            body: DeviceSessionsSection {}
        }
    }

    TandriSectionHeader {
        visible: root.screen.showsBabies
        title: qsTr("云端宝宝档案")
    }
    TandriProgress {
        Layout.fillWidth: true
        visible: root.screen.showsBabies && root.screen.babiesLoading
        semanticLabel: qsTr("正在读取云端宝宝档案")
    }
    TandriTextButton {
        visible: root.screen.showsBabies && root.screen.babiesFailed
        icon.name: "refresh"
        text: qsTr("档案暂时无法读取，重试")
        onClicked: root.screen.readBabies()
    }
    TandriGroup {
        visible: root.screen.showsBabies && !root.screen.babiesLoading && !root.screen.babiesFailed

        TandriText {
            width: parent.width
            leftPadding: 16
            rightPadding: 16
            above: 16
            below: 16
            visible: root.screen.babies.length === 0
            text: qsTr("这个账户还没有云端宝宝档案。")
            color: Theme.palette.textMuted
        }
        Repeater {
            model: root.screen.babies
            TandriRow {
                required property var modelData // { name, details }
                leading: TandriIconTile { icon: "child_care" }
                title: modelData.name
                subtitle: modelData.details
            }
        }
    }
    TandriGroup {
        Layout.topMargin: 24

        TandriRow {
            leading: TandriIconTile { icon: "cloud_sync" }
            title: qsTr("同步与备份设置")
            subtitle: qsTr("同步状态、冲突核对与多宝宝档案")
            enabled: root.screen.usable
            tappable: true
            onTap: root.screen.openSync()
        }
    }
    TandriFootnote { text: qsTr("记录仅自己可见，家庭共享与社区发布仍由你自行决定。") }

    TandriGroup {
        Layout.topMargin: 24

        TandriRow {
            leading: TandriIconTile { icon: "logout" }
            title: qsTr("退出登录")
            chevron: false
            enabled: !root.screen.busy
            tappable: true
            onTap: root.screen.signOut()
        }
        TandriRow {
            visible: root.screen.offersDeletion
            leading: TandriIconTile {
                icon: "delete_forever"
                tint: "#fbeaec"
                foreground: "#ab4149"
            }
            title: qsTr("注销并删除云端账户")
            chevron: false
            enabled: !root.screen.busy
            tappable: true
            onTap: root.screen.deleteAccount()
        }
    }
}
