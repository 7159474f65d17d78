import QtQuick
import Tandri

// Plays a video of a post. It is fetched when it is first seen.
Item {
    id: root

    property alias medium: video.medium
    readonly property bool failed: video.failed || view.status === Video.Failed

    CommunityVideo {
        id: video
        shown: root.visible
    }
    VideoView {
        id: view
        anchors.centerIn: parent
        width: Math.min(parent.width - 24, 900)
        height: Math.min(parent.height, Math.max(100, parent.height - 160) + barHeight)
        visible: video.path !== "" && !root.failed
        file: video.path
        again: qsTr("重新播放")
    }
    CommunityMediaNotice {
        anchors.fill: parent
        visible: video.working || root.failed
        busy: video.working
        icon: busy ? "video_library" : "videocam_off"
        message: busy ? qsTr("正在读取视频，可能消耗流量。") : qsTr("视频暂时无法播放，请重试。")
        canRetry: !busy
        onRetry: video.load()
    }
    TandriOutlinedButton {
        anchors.centerIn: parent
        visible: !view.visible && !video.working && !root.failed
        icon.name: "play_arrow"
        text: qsTr("读取视频")
        onClicked: video.load()
    }
}
