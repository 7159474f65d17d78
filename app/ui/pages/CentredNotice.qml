import QtQuick
import QtQuick.Layouts
import Tandri

// A column in the middle of its place, which scrolls where that is too low.
TandriScrollView {
    id: root

    Layout.fillWidth: true

    default property alias content: column.data

    implicitHeight: column.height + 48

    Flickable {
        contentHeight: column.height + 48

        Column {
            id: column
            x: (root.width - width) / 2
            y: Math.max(24, (root.height - height) / 2)
            width: Math.min(root.width - 48, 360)
        }
    }
}
