import QtQuick
import Tandri

// A part of a caption that drops down the list of its other values.
TapArea {
    id: root

    property var options: [] // { value, label, enabled }
    property var value

    signal chosen(var value)

    implicitWidth: implicitContentWidth + 16
    implicitHeight: Math.max(44, implicitContentHeight + 12)
    horizontalPadding: 8
    radius: 10
    role: Accessible.ComboBox
    onClicked: {
        popover.open()
        list.start()
    }

    contentItem: Row {
        spacing: 2

        TandriText {
            anchors.verticalCenter: parent.verticalCenter
            text: root.text
            size: 15
            weight: 600
            wrapMode: Text.NoWrap
        }
        TandriIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: "expand_more"
            size: 18
            color: Theme.palette.textMuted
        }
    }

    Popover {
        id: popover
        width: 140 * Theme.textFactor

        OptionList {
            id: list
            anchors.fill: parent
            options: popover.visible ? root.options : [] // the years may be many
            selected: root.options.findIndex(option => option.value === root.value)
            marksSelected: true
            onChosen: index => {
                popover.close()
                root.chosen(root.options[index].value)
            }
        }
    }
}
