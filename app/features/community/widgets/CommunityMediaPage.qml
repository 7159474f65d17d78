pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// One photo or video of a post, as large as there is room. It is fetched in full only while it is `current`.
Item {
    id: root

    property communityMedium medium
    property bool current: true
    readonly property alias held: area.held

    function press(key: int): bool { return area.press(key) }

    onCurrentChanged: area.zoomTo(1)

    ZoomArea {
        id: area
        visible: !video.visible

        CommunityPicture {
            anchors.fill: parent
            visible: !full.wanted || full.status === CommunityPhoto.Loading
            medium: root.medium
            whole: true
        }
        CommunityPicture {
            id: full
            anchors.fill: parent
            visible: wanted
            medium: root.medium
            wanted: root.current && !root.medium.isVideo
            full: true
            whole: true
            overPreview: true
        }
    }
    CommunityVideoPanel {
        id: video
        anchors.fill: parent
        visible: root.current && root.medium.isVideo
        medium: root.medium
    }
}
