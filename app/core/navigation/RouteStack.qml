import QtQuick
import Tandri

// Shows the navigator's stack and hands it the user's ways back.
FocusScope {
    id: root

    Keys.onPressed: event => {
        if (event.key === Qt.Key_Back || (event.key === Qt.Key_Left && event.modifiers === Qt.AltModifier))
            Navigator.back()
        else if (event.key === Qt.Key_Escape)
            Navigator.dismiss()
        else
            return
        event.accepted = true
    }

    Repeater {
        model: Navigator
        delegate: RouteFrame {
            anchors.fill: parent
        }
    }

    MouseArea {
        anchors.fill: parent
        acceptedButtons: Qt.BackButton
        onClicked: Navigator.back()
    }
}
