import QtQuick
import Tandri

PlaceholderPage {
    required property SettingsScreenState screen

    title: qsTr("档案与照护设置")
    symbol: "tune"
    text: qsTr("宝宝档案、重要日期和医院电话，很快可以在这里设置。")
}
