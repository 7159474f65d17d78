import QtQuick
import QtQuick.Templates as T
import Tandri

// Shows where the keyboard is. Placed inside the control that it marks.
CrispRectangle {
    required property T.Control control

    anchors.fill: parent
    anchors.margins: -2
    visible: control.visualFocus
    color: "transparent"
    border.width: 2
    border.color: Theme.palette.primary
}
