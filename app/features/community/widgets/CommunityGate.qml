import QtQuick
import QtQuick.Layouts
import Tandri

// In place of the community in a build that knows none.
ColumnLayout {
    Layout.fillWidth: true
    spacing: 0

    StageHero {
        eyebrow: qsTr("同龄互助")
        title: qsTr("岚栖圈子")
        subtitle: qsTr("按阶段聊聊真实日常，减焦虑、留温柔。")
        illustration: "assets/illustrations/tandri_care_support.png"
    }
    TandriSectionHeader { title: qsTr("加入交流") }
    TandriGroup {
        TandriRow {
            leading: TandriIconTile { icon: "forum" }
            title: qsTr("当前版本暂未连接社区服务")
            subtitle: qsTr("社区内容与私密成长记录分开保存。")
        }
    }
}
