import QtQuick
import QtQuick.Layouts
import Tandri

// A page whose content is still to come.
TandriPage {
    property alias symbol: note.symbol
    property alias text: note.text

    PlaceholderNote {
        id: note
        Layout.fillWidth: true
        Layout.topMargin: 80
    }
}
