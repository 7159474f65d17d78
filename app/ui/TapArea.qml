import QtQuick
import QtQuick.Templates as T
import Tandri

// The tappable part of a row, card or tile: shows hover, press and focus, and answers Enter and Space.
// Lay it under the content; `text` is what a screen reader says.
T.AbstractButton {
    id: root

    property real radius: 0
    property color hoverColor: Qt.alpha(Theme.palette.text, 0.04)
    property color pressColor: Qt.alpha(Theme.palette.text, 0.09)

    focusPolicy: Qt.StrongFocus
    Keys.onReturnPressed: root.clicked()
    Keys.onEnterPressed: root.clicked()

    background: Rectangle {
        radius: root.radius
        color: root.down ? root.pressColor : root.hovered ? root.hoverColor : "transparent"
        Behavior on color { ColorAnimation { duration: 80 } }
        FocusRing {
            control: root
            radius: root.radius + 2
        }
    }
}
