import QtQuick
import QtQuick.Layouts
import Tandri

// A tab whose content is still to come.
TandriPage {
    id: root

    required property string symbol
    required property string text
    spacing: 14

    TandriIcon {
        Layout.alignment: Qt.AlignHCenter
        Layout.topMargin: 80
        name: root.symbol
        size: 40
        color: Theme.palette.primaryMuted
    }
    TandriText {
        Layout.fillWidth: true
        horizontalAlignment: Text.AlignHCenter
        text: root.text
        color: Theme.palette.textMuted
    }
}
