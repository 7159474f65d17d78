pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// All photos and videos of an entry.
Column {
    id: root

    required property CloudEntryMedia media

    readonly property int columns: width >= 360 ? 3 : 2
    readonly property real side: media.owned ? 100 : (width - (columns - 1) * 8) / columns

    visible: media.ids.length > 0
    topPadding: 16
    bottomPadding: 16
    spacing: 8

    TandriText {
        width: parent.width
        visible: root.media.withheld
        text: qsTr("影像已不可访问")
        size: 13
        color: Theme.palette.textMuted
    }
    CloudMediaError {
        width: parent.width
        visible: root.media.error !== ""
        error: root.media.error
        onRetry: root.media.list()
    }
    Item {
        width: parent.width
        height: 100
        visible: root.media.listing

        TandriSpinner { anchors.centerIn: parent }
    }
    TandriText {
        width: parent.width
        visible: tiles.visible
        text: root.media.count
        textStyle: TextStyle.BodySmall
    }
    Grid {
        id: tiles
        visible: root.media.all.length > 0 && !root.media.withheld
        columns: root.media.owned ? Math.floor((root.width + 8) / 108) : root.columns
        spacing: 8

        Repeater {
            model: root.media.withheld ? 0 : root.media.all.length

            CloudMediaTile {
                required property int index

                width: root.side
                height: root.side
                media: root.media
                place: index
                radius: 8
            }
        }
    }
}
