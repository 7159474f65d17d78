import QtQuick
import Tandri

// A square button with a symbol alone. The tooltip is also what a screen reader says.
TandriButton {
    id: root

    property string tooltip
    property bool quiet: false // what it has opened stands where the tooltip would
    property bool emphasised: false

    readonly property real side: Math.max(44, iconSize + 16)

    variant: emphasised || toggled ? ButtonVariant.Secondary : ButtonVariant.Ghost
    iconSize: 22
    padding: 0
    horizontalPadding: 0
    verticalPadding: 0
    minimumWidth: side
    minimumHeight: side

    Accessible.name: tooltip

    TandriTooltip {
        control: root
        text: root.quiet ? "" : root.tooltip
    }
}
