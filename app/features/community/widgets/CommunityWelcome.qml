import QtQuick
import QtQuick.Layouts
import Tandri

// What stands beside the posts, or above them.
ColumnLayout {
    id: root

    required property CommunityScreenState screen

    spacing: 12

    TandriCompactHeader {
        eyebrow: qsTr("同龄互助")
        title: qsTr("岚栖圈子")
        subtitle: qsTr("按阶段聊聊真实日常，减焦虑、留温柔。")
    }
    TandriGroup {
        visible: root.screen.nightInvites

        TandriRow {
            leading: TandriIconTile { icon: "bedtime" }
            title: qsTr("深夜树洞已亮灯")
            subtitle: qsTr("此刻也有同龄妈妈醒着，进来抱个团吧")
            tappable: true
            onTap: root.screen.selectCircle("night_treehole")
        }
    }
    TandriGroup {
        visible: !root.screen.signedIn || root.screen.nickname !== undefined

        TandriRow {
            visible: !root.screen.signedIn
            leading: TandriIconTile { icon: "login" }
            title: qsTr("免登录可直接浏览")
            subtitle: qsTr("登录账号即可发帖、暖心点赞与参与讨论")
            tappable: true
            onTap: root.screen.signIn()
        }
        TandriRow {
            visible: root.screen.signedIn
            leading: TandriIconTile { icon: "person" }
            title: root.screen.nickname ?? ""
            subtitle: qsTr("点击修改社区昵称")
            tappable: true
            onTap: root.screen.editNickname()
        }
    }
    RowLayout {
        Layout.fillWidth: true
        Layout.leftMargin: 4
        spacing: 8

        TandriIcon {
            Layout.alignment: Qt.AlignTop
            Layout.topMargin: 3
            name: "lock"
            size: 15
            color: Theme.palette.primary
        }
        TandriText {
            Layout.fillWidth: true
            text: qsTr("社区只展示你主动发布的文字、照片和视频，不会自动公开宝宝档案或私密日记。")
            size: 12.5
            lineFactor: 1.6
            color: Theme.palette.textMuted
        }
    }
}
