import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property ParentingScreenState screen

    titleBar: false

    StageHero {
        visible: root.screen.today
        eyebrow: qsTr("今天")
        title: qsTr("相伴成长的小日常")
        subtitle: qsTr("宝宝今天的喂养和睡眠，会出现在这里。")
        illustration: "assets/illustrations/tandri_baby_growth.png"
        tint: Theme.palette.secondarySoft
        stageSwitch: StageSwitchChip {}
    }
    PlaceholderNote {
        Layout.fillWidth: true
        Layout.topMargin: 80
        visible: !root.screen.today
        symbol: root.screen.growth ? "spa" : "event_note"
        text: root.screen.growth ? qsTr("宝宝的体重、身长和头围，会画成曲线放在这里。") : qsTr("宝宝每一天的记录，会按时间排在这里。")
    }
}
