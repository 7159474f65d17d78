import QtQuick
import Tandri

// A pill that is chosen or not. It shows `selected`; a tap only reports the opposite.
TapArea {
    id: root

    property bool selected: false
    property bool showCheckmark: true // where it has no symbol of its own
    property real iconSize: 17
    property string mark // shows as a dot; a screen reader says it

    property color accent: Theme.palette.primary
    property color selectedFill: Theme.palette.primarySoft
    property int outlineAlpha: Theme.palette.isNight ? 130 : 110

    readonly property color strong: Theme.palette.adaptForeground(accent)
    readonly property string symbol: icon.name || (selected && showCheckmark ? "check" : "")

    signal chosen(bool selected)

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(40, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: 14
    verticalPadding: 8
    radius: Math.min(height / 2, 24)
    opacity: enabled ? 1 : 0.5
    color: selected ? Theme.palette.adaptSurface(selectedFill) : Theme.palette.muted
    borderColor: selected ? Qt.alpha(strong, outlineAlpha / 255) : Theme.palette.border

    Accessible.description: mark
    Accessible.selectable: true
    Accessible.selected: selected
    onClicked: chosen(!selected)

    contentItem: ButtonLabel {
        icon: root.symbol
        iconSize: root.iconSize
        iconColor: root.selected ? root.strong : Theme.palette.textMuted
        gap: 6
        text: root.text
        size: 14
        lineFactor: 1.4
        weight: root.selected ? 600 : 500
        color: root.selected ? root.strong : Theme.palette.text
    }

    Rectangle {
        x: root.width - width - 9
        y: 8
        width: 6
        height: 6
        radius: 3
        visible: root.mark
        color: root.strong
    }
}
