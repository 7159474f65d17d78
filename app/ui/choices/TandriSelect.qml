pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// A field that shows the chosen one of its options and lets the user pick another: from a list under it in
// wide windows, from a sheet in narrow ones.
FocusScope {
    id: root

    property var value
    property var options: [] // { value, label }
    property string label
    property string hint: qsTr("请选择")

    readonly property bool compact: Window.width < 600
    readonly property int index: indexIn(options)

    signal changed(var value)

    function indexIn(list: var): int { return list.findIndex(option => (option.value ?? null) === (value ?? null)) }

    implicitWidth: 280
    implicitHeight: column.height

    Column {
        id: column
        width: parent.width
        spacing: 8

        TandriText {
            width: parent.width
            visible: text
            text: root.label
            textStyle: TextStyle.LabelLarge
            Accessible.ignored: true
        }
        TapArea {
            id: field

            width: parent.width
            implicitHeight: Math.max(48, shown.implicitHeight + 28)
            focus: true
            enabled: root.options.length > 0
            opacity: enabled ? 1 : 0.5
            radius: 16
            color: Theme.palette.card
            hoverColor: Theme.palette.primarySoft
            pressColor: Theme.palette.primarySoft
            borderColor: Theme.palette.borderStrong
            text: root.options[root.index]?.label ?? root.hint

            role: Accessible.ComboBox
            Accessible.name: root.label
            Accessible.description: text
            Keys.onDownPressed: clicked()
            Keys.onUpPressed: clicked()
            onClicked: {
                if (root.compact)
                    return sheet.open()
                popover.open()
                list.start()
            }

            TandriText {
                id: shown
                x: 14
                width: parent.width - 54
                anchors.verticalCenter: parent.verticalCenter
                text: field.text
                color: root.compact ? Theme.palette.primary : root.index < 0 ? Theme.palette.textMuted : Theme.palette.text
                Accessible.ignored: true
            }
            TandriIcon {
                anchors.right: parent.right
                anchors.rightMargin: 14
                anchors.verticalCenter: parent.verticalCenter
                name: "unfold_more"
                size: 18
                color: root.compact ? Theme.palette.primary : Theme.palette.textMuted
            }
        }
    }

    Popover {
        id: popover
        parent: field
        width: field.width
        maxHeight: Math.min(320, root.Window.height * 0.55)

        OptionList {
            id: list
            anchors.fill: parent
            options: popover.filled ? root.options : []
            selected: root.index
            marksSelected: true
            searchable: options.length >= 8
            onChosen: index => {
                popover.close()
                root.changed(root.options[index].value)
            }
        }
    }
    OptionSheet {
        id: sheet
        parent: field
        options: root.options
        view: SelectSheet {
            title: root.label || qsTr("请选择")
            options: sheet.shown
            selected: root.indexIn(sheet.shown)
        }
        onChosen: value => {
            if (root.options.some(option => option.value === value))
                root.changed(value)
        }
    }
}
