import QtQuick
import QtQuick.Layouts
import Tandri

// Stands in the middle of a page that may change nothing before the stored profile has been read.
Item {
    id: root

    signal retry()

    Layout.fillWidth: true
    Layout.fillHeight: visible
    implicitHeight: button.height

    TandriTextButton {
        id: button
        anchors.centerIn: parent
        width: Math.min(implicitWidth, parent.width)
        text: qsTr("资料未能读取，点此重试")
        onClicked: root.retry()
    }
}
