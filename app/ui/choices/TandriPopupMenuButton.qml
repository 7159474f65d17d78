pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// Opens a list of choices: a panel under the button in large windows, a sheet in small ones. By itself it is a
// symbol; with a `child` it is a row, or a small area in a line of text.
FocusScope {
    id: root

    property var options: [] // { value, label, icon, enabled }
    property string tooltip
    property var value // the choice in force; without one it is found by `current`
    property string current // what a screen reader says after the tooltip: the choice in force, or what it is about
    property string icon: "more_vert"
    property Item child
    property bool inline: false

    readonly property Item trigger: child ? area : button

    signal chosen(var value)

    function open() {
        if (!enabled)
            return
        if (Window.width < 600 || Window.height < 500)
            return sheet.open()
        popover.open()
        list.start()
    }

    implicitWidth: trigger.implicitWidth
    implicitHeight: trigger.implicitHeight

    TandriIconButton {
        id: button
        visible: !root.child
        focus: visible
        icon.name: root.icon
        tooltip: root.tooltip || qsTr("显示菜单")
        quiet: popover.visible
        Accessible.description: root.current
        onClicked: root.open()
    }
    TapArea {
        id: area
        width: root.width
        implicitWidth: slot.implicitWidth + 2 * slot.x
        implicitHeight: Math.max(root.inline ? 36 : 48, slot.implicitHeight + (root.inline ? 0 : 24))
        visible: root.child !== null
        focus: visible
        radius: root.inline ? 10 : 12
        hoverColor: Theme.palette.primarySoft
        pressColor: Theme.palette.primarySoft
        text: root.tooltip
        Accessible.description: root.current
        onClicked: root.open()

        Slot {
            id: slot
            x: root.inline ? 8 : 16
            width: parent.width - 2 * x
            anchors.verticalCenter: parent.verticalCenter
            item: root.child
            stretch: true
        }
    }

    Popover {
        id: popover
        parent: root.trigger
        width: Math.min(Math.max(200, list.implicitWidth + 12), root.Window.width - 40, 360)
        maxHeight: root.Window.height * 0.65

        OptionList {
            id: list
            anchors.fill: parent
            options: popover.filled ? root.options : []
            selected: options.findIndex(option => root.value === undefined ? option.label === root.current : option.value === root.value)
            onChosen: index => {
                popover.close()
                root.chosen(root.options[index].value)
            }
        }
    }
    OptionSheet {
        id: sheet
        parent: root.trigger
        options: root.options
        view: ActionSheet {
            title: root.tooltip
            options: sheet.shown
        }
        onChosen: value => root.chosen(value)
    }
}
