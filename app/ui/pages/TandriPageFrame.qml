import QtQuick

// Centres its content, which is at most `maxWidth` wide.
Item {
    id: root

    default property alias content: column.data
    property real maxWidth: 720

    implicitHeight: column.childrenRect.height

    Item {
        id: column
        width: Math.min(root.width, root.maxWidth)
        height: root.height
        anchors.horizontalCenter: parent.horizontalCenter
    }
}
