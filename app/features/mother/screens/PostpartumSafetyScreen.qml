import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    required property PostpartumSafetyScreenState screen

    title: qsTr("产后安全提示")

    StageHero {
        eyebrow: qsTr("不确定时，先问一问")
        title: qsTr("需要时，\n及时寻求帮助")
        subtitle: qsTr("妈妈或宝宝和平时明显不一样时，请及时联系专业人员。")
        illustration: "assets/illustrations/tandri_care_support.png"
        tint: Theme.palette.primarySoft
    }
    TandriSectionHeader {
        title: qsTr("联系医院 / 产科")
    }
    HospitalContactGroup {}
    WarningSignalSection {
        Layout.fillWidth: true
        title: qsTr("妈妈出现这些情况")
        icon: "favorite"
        items: [
            qsTr("严重或持续头痛、视力变化、头晕晕厥"),
            qsTr("胸痛、心跳很快、呼吸困难"),
            qsTr("出血明显增多、出现较大血块或感觉虚弱"),
            qsTr("发热、伤口红肿流液、腹部或切口疼痛加重"),
            qsTr("单侧小腿红肿疼痛、手脸明显肿胀"),
            qsTr("情绪持续崩溃，或出现伤害自己/宝宝的想法")
        ]
    }
    WarningSignalSection {
        Layout.fillWidth: true
        title: qsTr("宝宝出现这些情况")
        icon: "child_care"
        items: [
            qsTr("呼吸费力、嘴唇发紫、很难叫醒"),
            qsTr("持续拒奶、吸吮明显变弱或频繁呕吐"),
            qsTr("尿量明显减少，或精神状态和平时很不一样"),
            qsTr("发热、体温过低，或黄疸看起来加重"),
            qsTr("大便颜色持续异常，或哭闹难以安抚")
        ]
    }
    TandriFootnote {
        text: qsTr("这些提示用于帮助更快识别需要求助的情况，不代表诊断。感觉不对时，及时联系医生比等待记录更重要。")
    }
}
