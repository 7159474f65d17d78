import QtQuick
import Tandri

PlaceholderPage {
    required property JournalScreenState screen

    title: qsTr("回忆")
    symbol: "menu_book"
    text: qsTr("你写下的日子，会收在这里。")
}
