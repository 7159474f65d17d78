import QtQuick
import QtQuick.Layouts
import Tandri

OnboardingPage {
    id: root

    spacing: 16

    TandriWordmark {}
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 12
        text: qsTr("第 1 步，共 2 步")
        size: 12.5
        weight: 600
        font.letterSpacing: 0.4
        color: Theme.palette.primary
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: -8
        text: qsTr("岚栖来，一起长大。")
        textStyle: TextStyle.HeadlineMedium
        Accessible.role: Accessible.Heading
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: -8
        text: qsTr("先告诉岚栖，现在处于哪个阶段。之后可以随时切换。")
        color: Theme.palette.textMuted
    }
    StageEntryCard {
        Layout.fillWidth: true
        title: qsTr("孕期")
        subtitle: qsTr("期待见面的每一天")
        features: qsTr("胎动 · 产检 · 妈妈照护")
        badge: root.screen.suggestsPregnancy ? qsTr("按已填预产期推荐") : ""
        illustration: "qrc:/assets/illustrations/tandri_pregnancy.png"
        surface: Theme.palette.primarySoft
        accent: Theme.palette.primary
        onTap: root.screen.choose(false)
    }
    StageEntryCard {
        Layout.fillWidth: true
        title: qsTr("育儿")
        subtitle: qsTr("相伴成长的小日常")
        features: qsTr("喂养 · 睡眠 · 成长 · 妈妈照护")
        badge: root.screen.suggestsParenting ? qsTr("按已填出生日期推荐") : ""
        illustration: "qrc:/assets/illustrations/tandri_postpartum.png"
        surface: Theme.palette.secondarySoft
        accent: Theme.palette.secondary
        onTap: root.screen.choose(true)
    }
    RowLayout {
        Layout.fillWidth: true
        Layout.maximumWidth: implicitWidth
        Layout.alignment: Qt.AlignHCenter
        spacing: 6
        TandriIcon {
            name: "favorite"
            size: 16
            color: Theme.palette.primary
        }
        TandriText {
            Layout.fillWidth: true
            text: qsTr("也别忘了，好好照顾自己。")
            size: 13
            color: Theme.palette.textMuted
        }
    }
}
