import QtQuick
import QtQuick.Templates as T
import Tandri

// Keeps its content above an on-screen keyboard. A press outside the text field that is being typed in takes
// the focus, and with it the keyboard, from the field.
Item {
    id: root

    default property alias content: room.data
    readonly property var keyboard: Qt.inputMethod

    Item {
        id: room
        width: parent.width
        height: Math.max(0, parent.height - (root.keyboard.visible ? root.keyboard.keyboardRectangle.height : 0))
    }
    PressWatcher {
        onPressed: (place, again) => {
            if (again) return // not meant for a field that the first half has brought
            let field = Window.activeFocusItem
            const typing = field instanceof TextInput || field instanceof TextEdit
            if (!typing || T.Overlay.overlay.childAt(place.x, place.y)) return // perhaps on a menu of the field
            while (field && !(field instanceof FocusScope))
                field = field.parent
            if (field && !field.contains(field.mapFromItem(null, place)))
                field.focus = false
        }
    }
}
