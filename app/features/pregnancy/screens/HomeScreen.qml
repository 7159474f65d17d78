import QtQuick
import Tandri

PlaceholderPage {
    required property HomeScreenState screen

    title: qsTr("今天")
    symbol: "wb_sunny"
    text: screen.text
}
