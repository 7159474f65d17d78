import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property TimePickerState screen

    title: qsTr("选择时间")
    actions: [
        TandriTextButton { text: qsTr("取消"); onClicked: root.screen.close() },
        TandriFilledButton { text: qsTr("确定"); onClicked: root.screen.submit() }
    ]

    RowLayout {
        Layout.fillWidth: true
        spacing: 12

        TandriTextFormField {
            id: hour
            objectName: "picker-hour"
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            Layout.alignment: Qt.AlignTop
            focus: true
            label: qsTr("小时")
            text: root.screen.hour
            error: root.screen.hourError
            digitsOnly: true
            maxLength: 2
            enterKey: Qt.EnterKeyNext
            onChanged: text => root.screen.hour = text
        }
        TandriTextFormField {
            objectName: "picker-minute"
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            Layout.alignment: Qt.AlignTop
            label: qsTr("分钟")
            text: root.screen.minute
            error: root.screen.minuteError
            digitsOnly: true
            maxLength: 2
            onChanged: text => root.screen.minute = text
        }
    }
    TandriSelect {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: !root.screen.uses24Hours
        label: qsTr("时段")
        value: root.screen.afternoon
        options: [{ value: false, label: qsTr("上午") }, { value: true, label: qsTr("下午") }]
        onChanged: value => root.screen.afternoon = value
    }
}
