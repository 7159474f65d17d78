import QtQuick
import QtQuick.Layouts
import Tandri

// Says why a photo or video is not there yet, and offers the way on. In a small place it is a symbol.
Item {
    id: root

    property string message
    property string icon
    property bool busy: false
    property bool canRetry: false

    property bool roomy: width >= 160 && height >= 130

    signal retry()

    ColumnLayout {
        anchors.centerIn: parent
        width: parent.width - 40
        visible: root.roomy
        spacing: 12

        TandriIcon {
            Layout.alignment: Qt.AlignHCenter
            name: root.icon
            size: 28
            color: Theme.palette.textMuted
        }
        LiveText {
            Layout.fillWidth: true
            visible: root.roomy
            text: root.message
            size: 14
            lineFactor: 1.6
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignHCenter
        }
        TandriProgress {
            Layout.alignment: Qt.AlignHCenter
            visible: root.busy
            Accessible.ignored: true
        }
        TandriOutlinedButton {
            Layout.alignment: Qt.AlignHCenter
            visible: root.canRetry
            icon.name: "refresh"
            text: qsTr("重新读取")
            onClicked: root.retry()
        }
    }
    TandriProgress {
        anchors.centerIn: parent
        width: 36
        visible: !root.roomy && root.busy
        Accessible.ignored: true
    }
    TandriIconButton {
        anchors.centerIn: parent
        visible: !root.roomy && !root.busy
        enabled: root.canRetry
        icon.name: root.icon
        tooltip: root.message
        onClicked: root.retry()
    }
}
