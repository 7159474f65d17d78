import QtQuick
import Tandri

PlaceholderPage {
    required property PregnancyRecordsScreenState screen

    titleBar: false
    symbol: "event_note"
    text: qsTr("胎动和妈妈照护的记录，会整理在这里。")
}
