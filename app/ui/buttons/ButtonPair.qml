import QtQuick
import QtQuick.Layouts

// Two buttons of the same width, each with `width: pair.buttonWidth`: side by side, or one above the other where
// a label would have to wrap.
Grid {
    id: root

    property bool stacked: Array.from(children).some(button => button.implicitWidth > half)
    readonly property real half: Math.floor((width - spacing) / 2)
    readonly property real buttonWidth: stacked ? width : half

    Layout.fillWidth: true
    columns: stacked ? 1 : 2
    spacing: 10
    verticalItemAlignment: Grid.AlignVCenter
}
