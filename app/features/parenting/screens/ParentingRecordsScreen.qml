import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property ParentingRecordsScreenState screen

    title: qsTr("育儿记录")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取育儿记录")

    PlaceholderNote {
        Layout.fillWidth: true
        Layout.topMargin: 80
        symbol: "event_note"
        text: qsTr("宝宝每一天的记录，会按时间排在这里。")
    }
}
