import QtQuick
import Tandri

// A row with a box to tick. It shows `value`; a tap only reports the opposite.
ChoiceTile {
    id: root

    property bool value: false
    property bool indeterminate: false // some of what it stands for is ticked

    signal changed(bool value)

    role: Accessible.CheckBox
    toggled: indeterminate ? null : value
    onClicked: changed(!value)

    control: Item {
        implicitWidth: 28
        implicitHeight: 28
        opacity: root.enabled ? 1 : 0.5

        CrispRectangle {
            readonly property bool marked: root.value || root.indeterminate

            anchors.centerIn: parent
            width: 20
            height: 20
            radius: 6
            color: marked ? Theme.palette.primary : root.hovered ? Theme.palette.primarySoft : "transparent"
            border.width: 1.5
            border.color: Theme.palette.primary
            Behavior on color { ColorAnimation { duration: Theme.duration / 2 } }

            TandriIcon {
                anchors.centerIn: parent
                visible: parent.marked
                name: root.indeterminate ? "remove" : "check"
                size: 16
                color: Theme.palette.onPrimary
            }
            FocusRing {
                control: root
                anchors.margins: -4
                radius: 10
            }
        }
    }
}
