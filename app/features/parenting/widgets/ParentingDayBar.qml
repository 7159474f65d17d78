import QtQuick
import QtQuick.Layouts
import Tandri

// Moves from day to day.
TandriGroup {
    id: root

    required property ParentingRecordsScreenState screen

    dividerIndent: 0

    RowLayout {
        width: parent.width
        spacing: 0

        TandriIconButton {
            Layout.margins: 6
            icon.name: "chevron_left"
            tooltip: qsTr("前一天")
            enabled: root.screen.hasPrevious
            onClicked: root.screen.goBy(-1)
        }
        TapArea {
            Layout.fillWidth: true
            implicitHeight: words.height + 16
            radius: 12
            text: qsTr("点按选择日期") + " · " + root.screen.date
            onClicked: root.screen.pickDay()

            Column {
                id: words
                y: 8
                width: parent.width

                TandriText {
                    width: parent.width
                    horizontalAlignment: Text.AlignHCenter
                    text: root.screen.dayName
                    size: 15
                    weight: 700
                    Accessible.ignored: true
                }
                TandriText {
                    width: parent.width
                    horizontalAlignment: Text.AlignHCenter
                    text: qsTr("点按选择日期")
                    size: 11.5
                    color: Theme.palette.textMuted
                    Accessible.ignored: true
                }
            }
        }
        TandriIconButton {
            Layout.margins: 6
            icon.name: "chevron_right"
            tooltip: qsTr("后一天")
            enabled: root.screen.hasNext
            onClicked: root.screen.goBy(1)
        }
    }
    TandriTextButton {
        width: parent.width
        visible: !root.screen.today
        icon.name: "today"
        text: qsTr("回到今天")
        onClicked: root.screen.goToToday()
    }
}
