import QtQuick
import Tandri

// A rounded rectangle that runs on into its neighbours on some sides: the corners there are square.
Item {
    id: root

    property int joined: 0 // such as Qt.TopEdge | Qt.BottomEdge
    property real radius: 0
    property alias color: shape.color
    property alias border: shape.border

    clip: joined !== 0

    CrispRectangle {
        id: shape
        anchors.fill: parent
        anchors.leftMargin: root.joined & Qt.LeftEdge ? -root.radius : 0
        anchors.topMargin: root.joined & Qt.TopEdge ? -root.radius : 0
        anchors.rightMargin: root.joined & Qt.RightEdge ? -root.radius : 0
        anchors.bottomMargin: root.joined & Qt.BottomEdge ? -root.radius : 0
        radius: root.radius
        color: "transparent"
        border.width: 0
    }
}
