import QtQuick
import Tandri

Rectangle {
    implicitHeight: column.height + 48
    color: Theme.palette.background
    Window.onWindowChanged: Qt.callLater(() => first.forceActiveFocus(Qt.TabFocusReason))

    Column {
        id: column
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 16

        TandriSurface {
            width: parent.width
            height: tiles.height

            Column {
                id: tiles
                width: parent.width

                TandriCheckboxListTile { width: parent.width; id: first; title: qsTr("关闭") }
                TandriCheckboxListTile { width: parent.width; title: qsTr("今天"); value: true; subtitle: "仅记录已确认的安排，不预设补充剂或剂量。合用前请向医生或药师核对。" }
                TandriCheckboxListTile { width: parent.width; title: qsTr("今天"); indeterminate: true; controlAtEnd: true }
                TandriCheckboxListTile { width: parent.width; title: qsTr("今天"); value: true; enabled: false }
                TandriSwitchListTile { width: parent.width; title: qsTr("今天") }
                TandriSwitchListTile { width: parent.width; title: qsTr("今天"); value: true; subtitle: "此平台暂不支持定时通知，计划仍可保存和查看。" }
                TandriSwitchListTile { width: parent.width; title: qsTr("今天"); enabled: false }
                TandriSwitchListTile { width: parent.width; title: qsTr("今天"); value: true; enabled: false }
                TandriRadioListTile { width: parent.width; title: qsTr("今天"); value: 1; groupValue: 1 }
                TandriRadioListTile { width: parent.width; title: qsTr("今天"); value: 2; groupValue: 1; subtitle: "家人可见" }
                TandriRadioListTile { width: parent.width; title: qsTr("今天"); value: 2; groupValue: 2; enabled: false }
            }
        }
        TandriSegmentedButton {
            width: parent.width
            selected: 1
            options: [
                { value: 0, label: qsTr("今天"), icon: "wb_sunny" },
                { value: 1, label: qsTr("记录") },
                { value: 2, label: qsTr("回忆"), enabled: false },
                { value: 3, label: qsTr("跟随系统"), icon: "nightlight" }
            ]
        }
        TandriSegmentedButton {
            width: parent.width
            multiple: true
            showCheckmark: false
            selected: [0, 3]
            options: [
                { value: 0, label: qsTr("今天"), icon: "wb_sunny" },
                { value: 1, label: qsTr("记录") },
                { value: 3, label: qsTr("跟随系统") }
            ]
        }
        PillChoices {
            width: parent.width
            accent: "#4d6b57"
            selectedFill: "#eaf2ec"
            selected: "b"
            options: [
                { value: "a", label: qsTr("今天"), icon: "wb_sunny" },
                { value: "b", label: qsTr("记录"), icon: "edit" },
                { value: "c", label: "一个很长的选项，长到一行放不下的时候它会自己换行，而不会超出页面的边缘，也不会被截断成省略号" },
                { value: "d", label: qsTr("我的") }
            ]
        }
        Flow {
            width: parent.width
            spacing: 8
            TandriChoiceChip { text: qsTr("今天"); selected: true }
            TandriChoiceChip { text: qsTr("今天"); enabled: false }
            TandriActionChip { text: qsTr("今天"); icon.name: "add" }
            TandriChip { text: qsTr("今天") }
        }
        TandriSlider { width: parent.width; value: 0.3 }
        TandriSlider { width: parent.width; value: 0.6; min: 0.2; enabled: false }
    }
}
