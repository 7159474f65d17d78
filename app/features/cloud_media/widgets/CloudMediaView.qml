pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// A photo or video as large as there is room.
Item {
    id: root

    property alias media: medium.of
    property alias place: medium.place

    readonly property bool loading: medium.status === CloudPrivateMedia.Loading

    function press(key: int): bool { return photo.visible && photo.press(key) }

    CloudPrivateMedia {
        id: medium
        seen: root.visible
        onAsked: photo.zoomTo(1)
    }
    ZoomArea {
        id: photo
        visible: medium.status === CloudPrivateMedia.Ready && !medium.isVideo

        Repeater {
            model: photo.visible ? 1 : 0

            Photo {
                anchors.fill: parent
                file: medium.file
                whole: true
                onStatusChanged: if (status === Photo.Failed) medium.giveUp()

                TandriSpinner {
                    anchors.centerIn: parent
                    visible: parent.late
                }
            }
        }
    }
    Repeater {
        model: medium.status === CloudPrivateMedia.Ready && medium.isVideo ? 1 : 0

        VideoView {
            anchors.fill: parent
            file: medium.file
            onStatusChanged: {
                if (status === Video.Failed)
                    medium.giveUp()
                else if (status === Video.Ready) // the button that was pressed has gone: this one plays
                    nextItemInFocusChain().forceActiveFocus()
            }
        }
    }
    TandriIcon {
        anchors.centerIn: parent
        visible: medium.status === CloudPrivateMedia.Locked
        name: "lock"
    }
    CloudMediaError {
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 360)
        visible: medium.status === CloudPrivateMedia.Failed
        error: medium.error
        onRetry: medium.load()
    }
    Column {
        anchors.centerIn: parent
        visible: root.loading || medium.status === CloudPrivateMedia.Offered
        spacing: 12

        TandriIconButton {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: medium.status === CloudPrivateMedia.Offered
            icon.name: "play_circle"
            iconSize: 52
            tooltip: root.media.owned ? qsTr("播放本机视频") : qsTr("读取视频")
            onClicked: medium.load()
        }
        TandriProgress {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 200
            visible: root.loading
            value: medium.received || -1
            semanticLabel: medium.details
        }
        TandriText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: medium.details
            size: 13
        }
        TandriIconButton {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: root.loading
            icon.name: "close"
            tooltip: qsTr("取消读取")
            onClicked: medium.cancel()
        }
    }
}
