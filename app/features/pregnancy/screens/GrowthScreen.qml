import QtQuick
import Tandri

PlaceholderPage {
    required property GrowthScreenState screen

    titleBar: false
    symbol: "monitor_heart"
    text: qsTr("每次 B 超的数据和宝宝的生长，会出现在这里。")
}
