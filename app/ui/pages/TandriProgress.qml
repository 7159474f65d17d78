import QtQuick
import Tandri

// A progress bar, filled up to `value`. Without one it runs.
Item {
    id: root

    property real value: -1 // from 0 to 1
    property string semanticLabel
    property color trackColor: Theme.palette.secondarySoft
    property color valueColor: Theme.palette.primary

    readonly property bool running: value < 0
    property real start // of the running part
    readonly property real minimumValue: 0 // for screen readers
    readonly property real maximumValue: 1

    implicitWidth: 120
    implicitHeight: 6
    Accessible.role: Accessible.ProgressBar
    Accessible.name: semanticLabel

    Rectangle {
        anchors.fill: parent
        radius: 6
        color: root.trackColor
    }
    Item { // cuts the filled part out of a whole bar
        x: root.running ? Math.max(0, root.start) * root.width : 0
        width: (root.running ? Math.min(1, root.start + 0.4) : Math.min(1, root.value)) * root.width - x
        height: parent.height
        clip: true

        Rectangle {
            x: -parent.x
            width: root.width
            height: root.height
            radius: 6
            color: root.valueColor
        }
    }
    NumberAnimation on start {
        running: root.running && root.visible
        loops: Animation.Infinite
        from: -0.4
        to: 1
        duration: 1500
        easing.type: Easing.InOutSine
    }
}
