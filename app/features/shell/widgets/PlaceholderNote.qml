import QtQuick
import Tandri

// Stands where the content is still to come.
Column {
    id: root

    property alias symbol: icon.name
    property alias text: note.text

    spacing: 14

    TandriIcon {
        id: icon
        anchors.horizontalCenter: parent.horizontalCenter
        size: 40
        color: Theme.palette.primaryMuted
    }
    TandriText {
        id: note
        width: root.width
        horizontalAlignment: Text.AlignHCenter
        color: Theme.palette.textMuted
    }
}
