import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property HomeScreenState screen

    titleBar: false

    StageHero {
        Layout.fillWidth: true
        eyebrow: qsTr("今天")
        title: qsTr("期待见面的每一天")
        subtitle: root.screen.text
        illustration: "assets/illustrations/tandri_pregnancy.png"
        tint: Theme.palette.primarySoft
        stageSwitch: StageSwitchChip {}
    }
}
