import QtQuick
import Tandri

PlaceholderPage {
    required property RecordsHubScreenState screen

    title: qsTr("记录")
    symbol: "list_alt"
    text: qsTr("每一条记录，都会整理在这里。")
}
