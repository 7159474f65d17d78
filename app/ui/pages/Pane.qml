import QtQuick

// A part of the window that one view fills. It keeps its own focus.
FocusScope {
    id: root

    property Item item
    property Item shown

    onItemChanged: {
        if (shown?.parent === root) shown.parent = null
        shown = item
        if (!item) return
        item.parent = root
        item.anchors.fill = root
        item.focus = true
    }
}
