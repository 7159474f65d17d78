import QtQuick
import Tandri

// Heads the list side of split panes; elsewhere the page's own header stands in its place.
Item {
    id: root

    property string title
    property string subtitle
    property alias narrowHeader: place.item
    property bool split: false // as the panes say

    implicitHeight: split ? card.height : place.implicitHeight

    Slot {
        id: place
        width: parent.width
        visible: !root.split
        stretch: true
    }
    TandriSurface {
        id: card
        width: parent.width
        height: Math.max(112, words.height + 32)
        visible: root.split
        raised: true
        radius: 24
        color: Theme.palette.isNight ? "#22252d" : Theme.palette.primarySoft
        endColor: Theme.palette.isNight ? Theme.palette.card : Theme.palette.primaryFaint
        border.color: Theme.palette.isNight ? Theme.palette.border : Qt.alpha(Theme.palette.primary, 42 / 255)

        Column {
            id: words
            x: 16
            width: parent.width - 104
            anchors.verticalCenter: parent.verticalCenter
            spacing: 6

            TandriText {
                width: parent.width
                text: root.title
                size: 18
                weight: 800
                lineFactor: 1.4
            }
            TandriText {
                width: parent.width
                text: root.subtitle
                size: 12
                lineFactor: 1.6
                color: Theme.palette.textMuted
            }
        }
        TandriNightArt {
            x: parent.width - width - 16
            width: 64
            height: 80
            anchors.verticalCenter: parent.verticalCenter
            source: "qrc:/assets/illustrations/tandri_memory_book.png"
        }
    }
}
