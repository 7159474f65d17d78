import QtQuick
import QtQuick.Templates as T
import Tandri

// A value between two bounds. The thumb follows the hand, and then stands where `value` says.
FocusScope {
    id: root

    property real value: 0
    property real min: 0
    property real max: 1
    property real step: 0 // of an arrow key; 0: the control's own
    property string text // what a screen reader says, such as a name with the value

    signal changed(real value)
    signal changeStart(real value)
    signal changeEnd(real value)

    implicitWidth: 200
    implicitHeight: 28

    T.Slider {
        id: slider

        function end() {
            root.changeEnd(value)
            value = Qt.binding(() => root.value)
        }

        anchors.fill: parent
        focus: true
        focusPolicy: Qt.StrongFocus
        opacity: enabled ? 1 : 0.5
        from: root.min
        to: root.max
        value: root.value
        Accessible.name: root.text

        // With steps of our own: a stepSize would hold the hand to them too. A key that is held is one gesture.
        Keys.onPressed: event => {
            const way = { [Qt.Key_Left]: -1, [Qt.Key_Right]: 1 }[event.key] ?? 0
            event.accepted = root.step > 0 && way !== 0
            if (!event.accepted) return
            if (!event.isAutoRepeat) root.changeStart(root.value)
            root.changed(Math.max(root.min, Math.min(root.max, root.value + way * root.step)))
        }
        Keys.onReleased: event => {
            const steps = root.step > 0 && (event.key === Qt.Key_Left || event.key === Qt.Key_Right)
            event.accepted = steps || event.isAutoRepeat
            if (steps && !event.isAutoRepeat) root.changeEnd(root.value)
        }
        onPressedChanged: pressed ? root.changeStart(value) : end()
        onMoved: {
            if (pressed)
                return root.changed(value)
            root.changeStart(root.value) // with a key
            root.changed(value)
            end()
        }

        background: Item {
            readonly property real thumb: slider.visualPosition * (slider.width - 20)

            Rectangle { // the two parts end at the thumb, which is translucent when disabled
                y: (slider.height - height) / 2
                width: parent.thumb
                height: 4
                radius: 2
                color: Theme.palette.primary
            }
            Rectangle {
                x: parent.thumb + 20
                y: (slider.height - height) / 2
                width: slider.width - x
                height: 4
                radius: 2
                color: Theme.palette.primarySoft
            }
        }
        handle: Rectangle {
            x: slider.visualPosition * (slider.width - width)
            y: (slider.height - height) / 2
            width: 20
            height: 20
            radius: 10
            color: Theme.palette.primary
            scale: slider.pressed ? 1.15 : 1
            Behavior on scale { NumberAnimation { duration: Theme.duration / 2 } }

            FocusRing {
                control: slider
                anchors.margins: -4
                radius: 14
            }
        }
    }
}
