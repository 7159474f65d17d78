import QtQuick
import Tandri

// Shows the options of its parent in a sheet, whose view closes it with the index of the choice. The list
// stays as it was when the sheet opened; its texts follow the language.
Item {
    id: root

    required property var options
    required property Component view

    property var opened: []
    readonly property var shown: opened.map(option => options.find(now => now.value === option.value) ?? option)
    property Route route: null

    signal chosen(var value)

    function open() {
        if (route)
            return
        opened = options
        route = Navigator.openSheet(view, root)
    }

    Connections {
        target: root.route
        function onClosed(index) {
            root.route = null
            if (root.enabled && root.opened[index])
                root.chosen(root.opened[index].value)
        }
    }
}
