import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property ParentingGrowthScreenState screen

    title: qsTr("宝宝成长")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取育儿记录")

    PlaceholderNote {
        Layout.fillWidth: true
        Layout.topMargin: 80
        symbol: "spa"
        text: qsTr("宝宝的体重、身长和头围，会画成曲线放在这里。")
    }
}
