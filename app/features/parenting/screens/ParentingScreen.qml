import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    required property ParentingScreenState screen

    titleBar: false

    StageHero {
        Layout.fillWidth: true
        eyebrow: qsTr("今天")
        title: qsTr("相伴成长的小日常")
        subtitle: qsTr("宝宝今天的喂养和睡眠，会出现在这里。")
        illustration: "assets/illustrations/tandri_baby_growth.png"
        tint: Theme.palette.secondarySoft
        stageSwitch: StageSwitchChip {}
    }
}
