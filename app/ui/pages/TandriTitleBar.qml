import QtQuick
import Tandri

// The bar at the top of a page. The title stands in the middle as long as the controls leave it room.
Item {
    id: root

    property string title
    property Item titleItem // in place of the title's text
    property Item leading // in place of the back arrow
    property bool hasBack: false
    property string backText: qsTr("返回")
    property alias actions: actionRow.data

    readonly property real from: Math.max(start.width, 4) + 12
    readonly property real to: width - Math.max(actionRow.width, 4) - 12

    signal back()

    implicitHeight: Math.max(56, place.implicitHeight + 8) // with large texts

    Row {
        id: start
        x: 4
        anchors.verticalCenter: parent.verticalCenter

        TandriIconButton {
            objectName: "back" // quick clicks on it lead back page by page
            visible: root.hasBack && !root.leading
            icon.name: "arrow_back"
            foreground: Theme.palette.text
            tooltip: root.backText
            onClicked: root.back()
        }
        Slot { item: root.leading }
    }
    Item {
        id: middle
        width: Math.min(root.titleItem ? place.implicitWidth : text.implicitWidth, root.to - root.from)
        height: parent.height
        x: Math.max(root.from, Math.min((root.width - width) / 2, root.to - width))

        FittingText {
            id: text
            width: parent.width
            anchors.verticalCenter: parent.verticalCenter
            visible: !root.titleItem
            text: root.title
            size: 18
            weight: 600
            Accessible.role: Accessible.Heading
        }
        Slot {
            id: place
            anchors.verticalCenter: parent.verticalCenter
            item: root.titleItem
        }
    }
    Row {
        id: actionRow
        anchors.right: parent.right
        anchors.rightMargin: 4
        anchors.verticalCenter: parent.verticalCenter
    }
}
