import QtQuick
import Tandri

// Stands where nothing was found in a journal that has entries.
TandriGroup {
    id: root

    signal showAll()

    padding: 24
    divided: false

    TandriIcon {
        anchors.horizontalCenter: parent.horizontalCenter
        name: "search_off"
        size: 32
        color: Theme.palette.textMuted
    }
    TandriText {
        width: parent.width
        above: 12
        text: qsTr("没找到这段回忆")
        size: 16
        weight: 600
        horizontalAlignment: Text.AlignHCenter
    }
    TandriText {
        width: parent.width
        above: 4
        below: 16
        text: qsTr("试试其他关键词，或清除筛选。")
        size: 13
        color: Theme.palette.textMuted
        horizontalAlignment: Text.AlignHCenter
    }
    TandriOutlinedButton {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(implicitWidth, parent.width)
        text: qsTr("查看全部记录")
        onClicked: root.showAll()
    }
}
