import QtQuick
import Tandri

// A photo or video in the text of an entry, in its own shape.
Item {
    id: root

    required property var modelData // see JournalReadingContent.mediaView
    required property CloudEntryMedia media

    readonly property var about: media.withheld ? undefined : media.all[modelData.media]
    readonly property real ratio: about?.ratio ?? 1

    implicitHeight: about ? tile.height : Math.max(media.listing ? 160 : 120, error.height)

    TandriText {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width
        visible: root.media.withheld
        text: qsTr("影像已不可访问")
        size: 13
        color: Theme.palette.textMuted
        horizontalAlignment: Text.AlignHCenter
    }
    CloudMediaError {
        id: error
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width
        visible: root.media.error !== ""
        error: root.media.error
        onRetry: root.media.list()
    }
    TandriSpinner {
        anchors.centerIn: parent
        visible: root.media.listing
    }
    CloudMediaTile {
        id: tile
        anchors.horizontalCenter: parent.horizontalCenter
        width: root.media.owned ? root.width : Math.round(height * root.ratio)
        height: root.media.owned ? 230 : Math.round(Math.min(340, root.width / root.ratio))
        visible: root.about !== undefined
        media: root.media
        place: root.modelData.media
        radius: 18
    }
}
