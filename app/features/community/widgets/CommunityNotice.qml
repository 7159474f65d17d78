import QtQuick
import QtQuick.Layouts
import Tandri

// In place of posts, or above those that are still shown.
TandriSurface {
    id: root

    property alias text: message.text
    property bool canRetry: false

    signal retry()

    Layout.fillWidth: true
    implicitHeight: column.implicitHeight + 32

    ColumnLayout {
        id: column
        x: 18
        y: 16
        width: parent.width - 36
        spacing: 8

        LiveText {
            id: message
            Layout.fillWidth: true
            horizontalAlignment: Text.AlignHCenter
            color: Theme.palette.textMuted
        }
        TandriTextButton {
            Layout.alignment: Qt.AlignHCenter
            visible: root.canRetry
            icon.name: "refresh"
            text: qsTr("重试")
            onClicked: root.retry()
        }
    }
}
