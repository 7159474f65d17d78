pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The photos and the video of a post, small.
Item {
    id: root

    property var media: [] // communityMedium
    property bool failed: false
    property bool near: true // it is seen, or soon will be: only then pictures are fetched
    property int tries

    property communityMedium none
    readonly property int columns: Math.min(3, media.length)
    readonly property real side: (width - 6 * (columns - 1)) / columns

    signal opened(int index)
    signal retry()

    implicitHeight: media.length ? grid.height : 160

    CommunityMediaNotice {
        anchors.fill: parent
        visible: root.near && !root.media.length // far away its bar would move for nobody
        busy: !root.failed
        icon: "photo"
        message: root.failed ? qsTr("影像暂时无法读取，请重试。") : qsTr("正在读取影像")
        canRetry: root.failed
        onRetry: root.retry()
    }
    Grid {
        id: grid
        columns: Math.max(1, root.columns)
        spacing: 6

        Repeater {
            model: root.media.length

            CrispRectangle {
                id: cell

                required property int index
                readonly property communityMedium medium: root.media[index] ?? root.none

                width: root.side
                height: root.media.length === 1 ? width * 3 / 4 : width
                radius: 14
                color: Theme.palette.muted
                border.width: 0

                TapArea {
                    anchors.fill: parent
                    radius: cell.radius
                    text: AppText.fill(cell.medium.isVideo ? qsTr("查看视频 {0} / {1}") : qsTr("查看照片 {0} / {1}"),
                        [cell.index + 1, root.media.length])
                    onClicked: root.opened(cell.index)
                }
                CommunityPicture {
                    anchors.fill: parent
                    medium: cell.medium
                    wanted: root.near
                    tries: root.tries
                    radius: cell.radius
                    onAgain: root.retry() // where one is missing, others are
                }
                TandriIcon {
                    anchors.centerIn: parent
                    visible: cell.medium.isVideo
                    name: "play_circle"
                    size: 40
                    color: "white"
                }
                Rectangle {
                    x: 8
                    y: parent.height - height - 8
                    width: length.width + 12
                    height: length.height + 4
                    visible: cell.medium.isVideo
                    radius: 6
                    color: Qt.alpha("black", 0.54)

                    TandriText {
                        id: length
                        x: 6
                        y: 2
                        text: cell.medium.seconds + "s"
                        size: 12
                        color: "white"
                        Accessible.ignored: true
                    }
                }
            }
        }
    }
}
