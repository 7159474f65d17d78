pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// One photo or video, as large as there is room.
Item {
    id: root

    property journalAttachment media
    property bool current: true // a video plays only then
    readonly property alias held: area.held

    function press(key: int): bool { return area.press(key) }

    onMediaChanged: area.zoomTo(1)
    onCurrentChanged: area.zoomTo(1) // a drag that leads back to an enlarged page would never end

    ZoomArea {
        id: area
        visible: !root.media.isVideo

        Repeater {
            model: root.media.isVideo ? 0 : 1

            JournalPhoto {
                anchors.fill: parent
                media: root.media
                whole: true
            }
        }
    }
    Repeater {
        model: root.media.isVideo ? 1 : 0

        JournalVideo {
            anchors.fill: parent
            visible: root.current
            media: root.media
        }
    }
}
