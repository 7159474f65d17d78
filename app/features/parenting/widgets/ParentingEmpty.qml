import QtQuick
import Tandri

// Stands where nothing is recorded yet.
TandriGroup {
    property alias text: words.text

    padding: 24

    TandriText {
        id: words
        width: parent.width
        horizontalAlignment: Text.AlignHCenter
        color: Theme.palette.textMuted
    }
}
