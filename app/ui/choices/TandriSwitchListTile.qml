import QtQuick
import Tandri

// A row with a switch at its end. It shows `value`; a tap only reports the opposite.
ChoiceTile {
    id: root

    property bool value: false

    signal changed(bool value)

    controlAtEnd: true
    controlCentred: true
    gap: 12
    titleWeight: Font.Normal
    subtitleSize: 12
    subtitleGap: 4
    role: Accessible.CheckBox
    toggled: value
    onClicked: changed(!value)

    control: Rectangle {
        implicitWidth: 42
        implicitHeight: 24
        radius: 12
        opacity: root.enabled ? 1 : 0.5
        color: root.value ? Theme.palette.secondary : Theme.palette.muted
        border.color: root.value ? color : Theme.palette.outline
        Behavior on color { ColorAnimation { duration: Theme.duration } }

        Rectangle {
            x: root.value ? 20 : 2
            y: 2
            width: 20
            height: 20
            radius: 10
            color: root.value ? Theme.palette.onSecondary : Theme.palette.outline
            Behavior on x { NumberAnimation { duration: Theme.duration; easing.type: Easing.OutCubic } }
            Behavior on color { ColorAnimation { duration: Theme.duration } }
        }
        FocusRing {
            control: root
            anchors.margins: -4
            radius: 16
        }
    }
}
