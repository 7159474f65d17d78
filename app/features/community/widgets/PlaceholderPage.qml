import QtQuick
import QtQuick.Layouts
import Tandri

// A page whose content is still to come.
TandriPage {
    property alias symbol: icon.name
    property alias text: note.text

    TandriIcon {
        id: icon
        Layout.alignment: Qt.AlignHCenter
        Layout.topMargin: 80
        Layout.bottomMargin: 14
        size: 40
        color: Theme.palette.primaryMuted
    }
    TandriText {
        id: note
        Layout.fillWidth: true
        horizontalAlignment: Text.AlignHCenter
        color: Theme.palette.textMuted
    }
}
