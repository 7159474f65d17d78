import QtQuick
import QtQuick.Templates as T
import Tandri

// Names a control that shows only a symbol, while the pointer rests on it or the keyboard has reached it.
// Placed inside the control.
T.ToolTip {
    id: root

    required property T.AbstractButton control

    objectName: "tooltip"
    parent: control
    visible: text && (control.hovered || control.visualFocus) && !control.pressed
    delay: 500
    x: Math.round((control.width - width) / 2)
    y: control.height + 4
    margins: 8
    implicitWidth: Math.min(contentItem.implicitWidth + leftPadding + rightPadding, 280)
    implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding
    horizontalPadding: 10
    verticalPadding: 5
    closePolicy: T.Popup.NoAutoClose

    contentItem: TandriText {
        text: root.text
        size: 12
        color: Theme.palette.background
        Accessible.ignored: true
    }
    background: Rectangle {
        radius: 8
        color: Theme.palette.text
    }
}
