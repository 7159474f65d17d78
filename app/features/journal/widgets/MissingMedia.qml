import QtQuick
import QtQuick.Layouts
import Tandri

// In place of a photo or video that cannot be shown.
ColumnLayout {
    anchors.centerIn: parent
    width: parent?.width ?? 0
    spacing: 4

    TandriIcon {
        Layout.alignment: Qt.AlignHCenter
        name: "broken_image"
        color: Theme.palette.textMuted
    }
    TandriText {
        Layout.fillWidth: true
        horizontalAlignment: Text.AlignHCenter
        text: qsTr("附件不可读取")
        textStyle: TextStyle.BodySmall
    }
}
