import QtQuick
import Tandri

PlaceholderPage {
    required property ParentingScreenState screen

    title: qsTr("今天")
    symbol: "wb_sunny"
    text: qsTr("宝宝今天的喂养和睡眠，会出现在这里。")
}
