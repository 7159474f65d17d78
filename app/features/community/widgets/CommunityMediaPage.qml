pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// One photo or video of a post, as large as there is room. It is fetched in full only while it is `current`.
Item {
    id: root

    property communityMedium medium
    property bool current: true

    function press(key: int): bool { return area.press(key) }

    onCurrentChanged: area.zoomTo(1)

    ZoomArea {
        id: area
        visible: !video.visible

        CommunityPicture {
            anchors.fill: parent
            medium: root.medium
            whole: root.current && !root.medium.isVideo
        }
    }
    CommunityVideoPanel {
        id: video
        anchors.fill: parent
        visible: root.current && root.medium.isVideo
        medium: root.medium
    }
}
