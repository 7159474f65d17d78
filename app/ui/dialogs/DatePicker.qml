import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property DatePickerState screen
    property bool choiceInSight: screen.calendar.showsChosen

    title: screen.helpText || qsTr("选择日期")
    padding: 16
    actions: [
        TandriTextButton { text: qsTr("取消"); onClicked: root.screen.close() },
        TandriFilledButton {
            text: qsTr("确定")
            enabled: root.choiceInSight // who only turned to another year means a day of that one
            onClicked: root.screen.confirm()
        }
    ]

    MonthGrid {
        Layout.fillWidth: true
        calendar: root.screen.calendar
        focus: true
    }
}
