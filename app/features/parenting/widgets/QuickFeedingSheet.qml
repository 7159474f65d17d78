import QtQuick
import QtQuick.Layouts
import Tandri

QuickSheet {
    id: root

    required property QuickFeedingSheetState screen

    readonly property bool breast: screen.tab === 1

    readonly property Item saveBottle: TandriFilledButton {
        minimumHeight: 56
        icon.name: "check"
        text: root.screen.solid ? qsTr("一键记下辅食") : AppText.fill(qsTr("一键记下 {0} ml"), [root.screen.amount])
        labelSize: 16
        labelWeight: 700
        onClicked: root.screen.saveBottle()
    }
    readonly property Item endSession: GridLayout {
        columns: width >= 200 * Theme.textFactor ? 2 : 1
        columnSpacing: 8
        rowSpacing: 8

        TandriTextButton {
            icon.name: "close"
            text: qsTr("放弃计时")
            onClicked: root.screen.cancelNursing()
        }
        TandriFilledButton {
            expands: true
            minimumHeight: 56
            icon.name: "check"
            text: qsTr("完成并保存亲喂")
            labelWeight: 700
            onClicked: root.screen.finishNursing()
        }
    }

    sheet: screen
    title: qsTr("快速记喂养")
    first: breast ? sides.first : saveBottle
    action: !breast ? saveBottle : screen.nursing ? endSession : null

    PillChoices {
        bottomPadding: 0
        options: [
            { value: 0, label: qsTr("瓶喂与辅食") },
            { value: 1, label: qsTr("亲喂左右计时") }
        ]
        selected: root.screen.tab
        onChosen: value => root.screen.tab = value
    }
    BottleFeeding {
        visible: !root.breast
        screen: root.screen
    }
    BreastFeeding {
        id: sides
        visible: root.breast
        screen: root.screen
    }
}
