import QtQuick

// The place in a component for a view that its user passes: `leading: TandriIconTile { … }`.
Item {
    id: root

    property Item item
    property Item shown
    property bool stretch: false // the view takes this place's width instead of its own

    implicitWidth: item ? item.implicitWidth : 0
    implicitHeight: item ? item.implicitHeight : 0
    visible: item !== null
    onItemChanged: {
        if (shown?.parent === root) shown.parent = null
        shown = item
        if (item) item.parent = root
        fit()
    }
    onWidthChanged: fit()
    onStretchChanged: fit()

    function fit() {
        if (item && stretch) item.width = width
    }
}
