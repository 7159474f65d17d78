import QtQuick
import QtQuick.Layouts
import Tandri

// A card with an illustration beside a short text.
TandriSurface {
    id: root

    Layout.fillWidth: true

    property string title
    property string body
    property string illustration // such as "assets/illustrations/tandri_memory_book.png"
    property color tint: Theme.palette.tertiarySoft

    implicitHeight: Math.max(82, words.height) + 32
    raised: true
    radius: 24
    color: Theme.palette.adaptCardSurface(tint)

    TandriNightArt {
        x: 16
        width: 68
        height: 82
        anchors.verticalCenter: parent.verticalCenter
        source: "qrc:/" + root.illustration
    }
    Column {
        id: words
        x: 98
        width: parent.width - x - 16
        anchors.verticalCenter: parent.verticalCenter
        spacing: 4

        TandriText {
            width: parent.width
            text: root.title
            weight: 800
        }
        TandriText {
            width: parent.width
            visible: text
            text: root.body
            size: 12.5
            lineFactor: 1.6
            color: Theme.palette.textMuted
        }
    }
}
