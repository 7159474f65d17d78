import QtQuick
import QtQuick.Layouts
import Tandri

DatePicker {
    id: root

    choiceInSight: true // written below the days

    LiveText {
        Layout.fillWidth: true
        Layout.topMargin: 8
        text: (root.screen as DateRangePickerState).range
        weight: 600
        horizontalAlignment: Text.AlignHCenter
    }
}
