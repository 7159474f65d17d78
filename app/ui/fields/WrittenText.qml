import QtQuick

// The text that was typed in last, or the one that is given: who has clicked on something beside it types on.
Item {
    id: root

    readonly property Item focused: Window.activeFocusItem
    property Item last
    property Item text: last?.visible ? last : null

    function writeOnAfterClick() { // keys stay where they are, and so does the page
        if (Window.activeFocusItem?.focusReason === Qt.MouseFocusReason)
            text?.forceActiveFocus(Qt.MouseFocusReason)
    }
    visible: false // it takes no place in a column
    onFocusedChanged: if (focused instanceof TextInput || focused instanceof TextEdit) last = focused
}
