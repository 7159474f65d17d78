pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Chips to choose from, in as many lines as they need. Tab reaches the group once, arrow keys move inside it.
Flow {
    id: root

    Layout.fillWidth: true

    property var options: [] // { value, label, icon, swatch, enabled, mark }; a swatch is a colour that it shows
    property var selected // the chosen value or, with `multiple`, a list of them
    property bool multiple: false
    property bool showCheckmark: true
    property bool checksIcons: false // a chosen chip shows the check mark in place of its symbol
    property color accent: Theme.palette.primary
    property color selectedFill: Theme.palette.primarySoft
    property int outlineAlpha: Theme.palette.isNight ? 130 : 110

    property int focused: -1
    readonly property int tabStop: {
        const able = options.map(option => option.enabled ?? true)
        const chosen = options.findIndex((option, i) => able[i] && isSelected(option.value))
        return focused >= 0 ? focused : chosen >= 0 ? chosen : able.indexOf(true)
    }

    signal tapped(var value)

    function chipAt(index: int): Item { return chips.itemAt(index) }
    function isSelected(value: var): bool {
        return multiple ? Array.from(selected).includes(value) : (selected ?? null) === (value ?? null)
    }
    function moveFocus(from: int, step: int) {
        for (let i = from; i >= 0 && i < chips.count; i += step) {
            const chip = chips.itemAt(i)
            if (chip.enabled)
                return chip.forceActiveFocus(Qt.TabFocusReason)
        }
    }

    Repeater {
        id: chips
        model: root.options.length // the chips stay when only their texts change

        TandriChoiceChip {
            required property int index
            readonly property var option: root.options[index] ?? { value: null, label: "" }

            width: Math.min(implicitWidth, root.width)
            enabled: option.enabled ?? true
            focusPolicy: index === root.tabStop ? Qt.StrongFocus : Qt.ClickFocus
            text: option.label
            icon.name: root.checksIcons && selected ? "" : option.icon ?? ""
            mark: option.mark ?? ""
            selected: root.isSelected(option.value)
            leftPadding: option.swatch ? 34 : 14
            showCheckmark: root.showCheckmark
            accent: root.accent
            selectedFill: root.selectedFill
            outlineAlpha: root.outlineAlpha

            Keys.onLeftPressed: root.moveFocus(index - 1, -1)
            Keys.onUpPressed: root.moveFocus(index - 1, -1)
            Keys.onRightPressed: root.moveFocus(index + 1, 1)
            Keys.onDownPressed: root.moveFocus(index + 1, 1)
            onActiveFocusChanged: root.focused = activeFocus ? index : -1
            onClicked: root.tapped(option.value)
            onDoubleClicked: {} // chooses once

            Rectangle {
                x: 14
                width: 12
                height: 12
                anchors.verticalCenter: parent.verticalCenter
                visible: color.a > 0
                radius: 6
                color: parent.option.swatch ?? "transparent"
                border.color: Theme.palette.borderStrong
            }
        }
    }
}
