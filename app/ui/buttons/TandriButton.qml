import QtQuick
import QtQuick.Layouts
import Tandri

// A text button in any look. It is as wide as its label needs. In a layout it gives way when room is short,
// and `expands` fills the row; elsewhere it takes the width that it is given. Its label wraps.
TapArea {
    id: root

    property int variant: ButtonVariant.Primary
    property bool expands: false
    property bool busy: false // with what it began: it turns a wheel and cannot be pressed
    property bool dialogAction: false // a cell in the action bar of a dialog, which sets this

    // Where one button differs from its look.
    property color foreground: dialogAction ? Theme.palette.primary : look.foreground
    property real labelSize: 14
    property int labelWeight: Font.Normal
    property real iconSize: 20
    property bool filled: false // its symbol
    property real minimumWidth: 44
    property real minimumHeight: 44

    readonly property buttonLook look: Theme.palette.button(variant)
    property color labelColor: Theme.palette.adaptForeground(foreground)
    property real labelFactor: 1.5

    color: look.fill
    hoverColor: look.hoverFill
    pressColor: look.pressFill
    borderColor: look.outline
    radius: look.radius
    horizontalPadding: 16
    verticalPadding: 12
    opacity: enabled || busy || dialogAction ? 1 : 0.5

    Layout.fillWidth: true
    Layout.minimumWidth: Math.min(implicitWidth, 96 * Theme.textFactor)
    Layout.maximumWidth: expands || dialogAction ? -1 : implicitWidth
    implicitWidth: Math.max(minimumWidth, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Math.max(minimumHeight, implicitContentHeight + topPadding + bottomPadding)

    contentItem: ButtonLabel {
        icon: root.icon.name
        busy: root.busy
        iconSize: root.iconSize
        filled: root.filled
        iconColor: Theme.palette.adaptForeground(root.foreground)
        text: root.text
        size: root.labelSize
        weight: root.labelWeight
        lineFactor: root.labelFactor
        color: root.labelColor
        underline: root.variant === ButtonVariant.Link && root.hovered
    }

    Binding on enabled {
        when: root.busy
        value: false
    }
    states: State {
        when: root.dialogAction
        PropertyChanges {
            target: root
            color: root.visualFocus ? Theme.palette.primarySoft : "transparent"
            hoverColor: Qt.alpha(Theme.palette.primarySoft, 130 / 255)
            pressColor: Qt.alpha(Theme.palette.primarySoft, 160 / 255)
            borderColor: "transparent"
            verticalPadding: 14
            minimumHeight: 52
            iconSize: 18
            labelSize: 16
            labelFactor: 1.35
            labelWeight: root.variant === ButtonVariant.Primary ? 600 : 400
            labelColor: root.enabled ? Theme.palette.adaptForeground(root.foreground) : Qt.alpha(Theme.palette.textMuted, 120 / 255)
        }
    }
}
