import QtQuick
import QtQuick.Layouts
import Tandri

// What the baby drank or ate, how much, and when.
ColumnLayout {
    id: root

    required property QuickFeedingSheetState screen

    readonly property var presets: [60, 90, 120, 150, 180]

    Layout.fillWidth: true
    spacing: 14

    ChipChoices {
        spacing: 8
        options: root.screen.types
        selected: root.screen.type
        onTapped: value => root.screen.type = value
    }
    TandriSurface {
        Layout.fillWidth: true
        visible: !root.screen.solid
        implicitHeight: card.implicitHeight + 24
        color: Theme.palette.muted

        ColumnLayout {
            id: card
            x: 12
            y: 12
            width: parent.width - 24
            spacing: 12

            RowLayout {
                spacing: 8

                StepperPillButton {
                    text: "-10"
                    enabled: root.screen.amount > root.screen.leastAmount
                    onClicked: root.screen.changeAmount(-10)
                }
                FittingText {
                    Layout.fillWidth: true
                    horizontalAlignment: Text.AlignHCenter
                    text: root.screen.amount + " ml"
                    size: 34
                    weight: 700
                    least: 0.4
                }
                StepperPillButton {
                    text: "+10"
                    enabled: root.screen.amount < root.screen.mostAmount
                    onClicked: root.screen.changeAmount(10)
                }
            }
            ChipChoices {
                spacing: 6
                options: root.presets.map(amount => ({ value: amount, label: amount + " ml" }))
                selected: root.screen.amount
                onTapped: value => root.screen.amount = value
            }
        }
    }
    RelativeTimeBar { sheet: root.screen }

    component StepperPillButton: TandriTextButton {
        Layout.fillWidth: false
        minimumWidth: 72
        minimumHeight: 52
        radius: height / 2
        color: Theme.palette.card
        borderColor: Theme.palette.border
        foreground: enabled ? Theme.palette.text : Theme.palette.textMuted
        labelSize: 16
        labelWeight: 700
    }
}
