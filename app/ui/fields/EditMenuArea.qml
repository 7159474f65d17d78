pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The right and the middle mouse button on a text input, and its menu. The left button is the input's own.
MouseArea {
    id: root

    required property var input // a TextInput or TextEdit
    required property TextEntry entry
    property bool secret: false

    function openMenu(x: real, y: real) { menu.createObject(root, { x: x, y: y }) }

    acceptedButtons: Qt.RightButton | Qt.MiddleButton
    cursorShape: Qt.IBeamCursor
    onPressed: input.forceActiveFocus(Qt.MouseFocusReason)
    onClicked: mouse => {
        if (mouse.button === Qt.RightButton)
            return openMenu(mouse.x, mouse.y)
        const letters = entry.lettersAt(input, mapToItem(input, mouse.x, mouse.y))
        input.cursorPosition = input.positionAt(letters.x, letters.y)
        entry.paste(true)
    }

    Component {
        id: menu
        EditMenu {
            input: root.input
            entry: root.entry
            secret: root.secret
        }
    }
}
