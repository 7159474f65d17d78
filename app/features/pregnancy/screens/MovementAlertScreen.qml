import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    required property MovementAlertScreenState screen

    title: qsTr("胎动异常提示")

    StageHero {
        eyebrow: qsTr("觉得不对，就问一问")
        title: qsTr("动得少了，\n别等到明天")
        subtitle: qsTr("感觉宝宝动得比平时少、变弱或停止，请立即联系医生、助产士或产科。")
        illustration: "assets/illustrations/tandri_care_support.png"
        tint: Theme.palette.primarySoft
    }
    TandriSectionHeader {
        title: qsTr("联系医院 / 产科")
    }
    HospitalContactGroup {}
    WarningSignalSection {
        Layout.fillWidth: true
        title: qsTr("这些情况都值得马上联系专业人员")
        icon: "favorite"
        items: [qsTr("比平时明显少"), qsTr("力度明显变弱"), qsTr("长时间没有感觉到"), qsTr("你的直觉觉得不对")]
    }
    TandriFootnote {
        text: qsTr("不要等到第二天，也不要只依赖家用胎心仪或手机应用来判断是否安全。岚栖只能辅助记录，不能替代医疗建议。")
    }
}
