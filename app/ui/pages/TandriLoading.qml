import QtQuick
import Tandri

// Stands in for what is being read.
CentredNotice {
    id: root

    property string label: qsTr("正在读取")

    TandriSpinner {
        anchors.horizontalCenter: parent.horizontalCenter
    }
    LiveText {
        width: parent.width
        above: 12
        text: root.label
        size: 13
        color: Theme.palette.textMuted
        horizontalAlignment: Text.AlignHCenter
    }
}
