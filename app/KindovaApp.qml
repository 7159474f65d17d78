import QtQuick
import Tandri

// The top of every screen.
Rectangle {
    id: root

    color: Theme.palette.background
    Behavior on color { ColorAnimation { duration: Theme.duration } }

    TandriKeyboardFrame {
        anchors.fill: parent

        AppWindowFrame {
            anchors.fill: parent

            RouteStack {
                anchors.fill: parent
                focus: true
            }
        }
    }
}
