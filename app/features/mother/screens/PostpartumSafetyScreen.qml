import QtQuick
import Tandri

PlaceholderPage {
    required property PostpartumSafetyScreenState screen

    title: qsTr("产后安全提示")
    symbol: "health_and_safety"
    text: qsTr("需要留意的产后信号，很快可以在这里查看。现在觉得不对，请直接联系医生。")
}
