import QtQuick

// A place of the window that pages can fill. Whoever claimed it last has it.
QtObject {
    id: root

    property Item owner

    function claim(item: Item) {
        owner = item
    }
    function release(item: Item) {
        if (owner === item) owner = null
    }
}
