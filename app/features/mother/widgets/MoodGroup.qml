import QtQuick
import Tandri

// How the mother feels after the birth, and where she finds help.
TandriGroup {
    id: root

    required property MotherCareScreenState screen

    divided: false

    TandriText {
        width: parent.width
        above: 14
        below: 12
        leftPadding: 16
        rightPadding: 16
        text: qsTr("睡眠碎片化、激素变化和照护压力都可能影响心情。记录下来，也方便更早向家人和医生求助。")
        size: 13
        lineFactor: 1.6
        color: Theme.palette.textMuted
    }
    PillChoices {
        x: 16
        width: parent.width - 32
        options: root.screen.moods
        onChosen: value => root.screen.addMood(value)
    }
    Rectangle {
        width: parent.width
        implicitHeight: warning.height + 24
        color: Theme.palette.tertiarySoft

        TandriText {
            id: warning
            x: 16
            y: 12
            width: parent.width - 32
            text: qsTr("如果持续情绪低落、焦虑失控、无法休息，或出现伤害自己/宝宝的想法，请立刻告诉身边的人并联系医生。")
            size: 13
            weight: 700
            lineFactor: 1.6
            color: Theme.palette.tertiary
        }
    }
    TandriRow {
        leading: TandriIconTile {
            icon: "health_and_safety"
            tint: Theme.palette.primarySoft
            foreground: Theme.palette.primary
        }
        title: qsTr("查看产后安全提示")
        tappable: true
        onTap: root.screen.openSafety()
    }
}
