import QtQuick
import QtQuick.Layouts
import Tandri

// Stands in for what is read about families: that it is on its way, or why it could not be read and the way to
// read it again.
Column {
    id: root

    property familyLoad load
    property string label // of the progress; without one it is the whole page that waits
    property string retryLabel: qsTr("重新读取")

    signal retry()

    Layout.fillWidth: true
    visible: !load.done

    TandriLoading {
        width: parent.width
        visible: root.load.running && !root.label
    }
    Item {
        width: parent.width
        height: 30
        visible: root.load.running && root.label

        TandriProgress {
            width: parent.width
            anchors.verticalCenter: parent.verticalCenter
            semanticLabel: root.label
        }
    }
    LiveText {
        width: parent.width
        visible: text
        above: 20
        below: 4
        text: root.load.failure
        color: Theme.palette.textMuted
    }
    TandriTextButton {
        width: Math.min(implicitWidth, parent.width)
        visible: root.load.failure
        icon.name: "refresh"
        text: root.retryLabel
        onClicked: root.retry()
    }
}
