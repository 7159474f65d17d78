import QtQuick
import Tandri

PlaceholderPage {
    required property HomeScreenState screen

    title: qsTr("今天")
    symbol: "wb_sunny"
    text: qsTr("今天的胎动和照护，会出现在这里。")
}
