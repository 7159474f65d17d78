import QtQuick
import Tandri

// Centres the content of a very wide window.
Item {
    default property alias content: column.data

    SideWheel {
        anchors.fill: parent
        content: column
    }
    Item {
        id: column
        width: Math.min(parent.width, 1400)
        height: parent.height
        anchors.horizontalCenter: parent.horizontalCenter
    }
}
