import QtQuick
import QtQuick.Templates as T
import Tandri

// A tappable surface: shows hover, press and focus, and answers Enter and Space. Buttons are made of it;
// under the content of a row, card or tile it makes that tappable. `text` is what a screen reader says.
T.AbstractButton {
    id: root

    property real radius: 0
    property int joined: 0 // the sides without rounded corners, see CrispRectangle
    property color color: Qt.alpha(Theme.palette.text, 0)
    property color hoverColor: Qt.tint(color, Qt.alpha(Theme.palette.text, 0.04))
    property color pressColor: Qt.tint(color, Qt.alpha(Theme.palette.text, 0.09))
    property color borderColor: "transparent"
    // For screen readers. Qt 6.4 writes over what a control says of these in its Accessible properties.
    property int role: Accessible.Button
    property var toggled // true or false where it switches or ticks something, null: partly; else undefined
    property var unfolded // whether it shows what it folds away; undefined where it folds nothing
    property real ringInset: joined ? 3 : -4 // what lies beside a joined side would cover the focus ring

    // Of its focus: after it was disabled, or the window was left, it is as before a button that was clicked on,
    // or shows its focus ring again.
    property int lastReason: Qt.OtherFocusReason

    focusPolicy: Qt.StrongFocus
    onFocusReasonChanged: {
        if (focusReason === Qt.OtherFocusReason || focusReason === Qt.ActiveWindowFocusReason)
            focusReason = lastReason
        else
            lastReason = focusReason
    }
    Keys.onPressed: event => {
        event.accepted = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
        if (event.accepted && !event.isAutoRepeat)
            root.clicked()
    }

    background: CrispRectangle {
        radius: root.radius
        joined: root.joined
        color: root.down ? root.pressColor : root.hovered ? root.hoverColor : root.color
        border.color: root.borderColor
        border.width: root.borderColor.a ? 1 : 0

        FocusRing {
            control: root
            anchors.margins: root.ringInset
            radius: Math.max(2, root.radius - root.ringInset)
        }
    }
}
