import QtQuick
import Tandri

// In place of photos and videos that could not be fetched.
Column {
    id: root

    property string error

    signal retry()

    spacing: 8

    LiveText {
        width: parent.width
        text: root.error
        size: 13
        horizontalAlignment: Text.AlignHCenter
    }
    TandriIconButton {
        anchors.horizontalCenter: parent.horizontalCenter
        icon.name: "refresh"
        tooltip: qsTr("重新读取影像")
        onClicked: root.retry()
    }
}
