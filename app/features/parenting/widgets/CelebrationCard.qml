import QtQuick
import QtQuick.Layouts
import Tandri

// A special day in the baby's life.
TandriGroup {
    id: root

    required property ParentingTodayScreenState screen

    readonly property var day: screen.celebration // { title, message }

    Layout.topMargin: 16
    visible: day.title !== undefined
    tint: Theme.palette.primaryFaint
    padding: 16
    bottomPadding: 8
    divided: false

    RowLayout {
        width: parent.width
        spacing: 12

        TandriIconTile {
            Layout.alignment: Qt.AlignTop
            icon: "auto_awesome"
            tint: Theme.palette.primarySoft
            foreground: Theme.palette.primary
        }
        ColumnLayout {
            spacing: 2

            TandriText {
                Layout.fillWidth: true
                text: root.day.title ?? ""
                size: 15
                weight: 700
            }
            TandriText {
                Layout.fillWidth: true
                text: root.day.message ?? ""
                size: 13
                color: Theme.palette.textMuted
            }
            TandriTextButton {
                Layout.leftMargin: -horizontalPadding
                text: qsTr("收进回忆")
                onClicked: root.screen.keepCelebration()
            }
        }
    }
}
