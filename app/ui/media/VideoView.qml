import QtQuick
import QtQuick.Layouts
import Tandri

// A video with its button and the bar on which one moves through it.
Item {
    id: root

    property alias file: video.file
    readonly property int status: video.status // an alias would be told with each position
    property string failure // what is said when it cannot be played
    property string again // what the button says at the end, if not the same as before
    readonly property real barHeight: bar.implicitHeight + 8 // with the room above it

    function time(seconds: real): string {
        const whole = Math.floor(seconds)
        return Math.floor(whole / 60) + ":" + String(whole % 60).padStart(2, "0")
    }

    TandriSpinner {
        anchors.centerIn: parent
        visible: video.status === Video.Loading
    }
    TandriText {
        anchors.centerIn: parent
        width: parent.width
        visible: video.status === Video.Failed
        text: root.failure
        horizontalAlignment: Text.AlignHCenter
    }
    ColumnLayout {
        anchors.fill: parent
        opacity: video.status === Video.Ready ? 1 : 0
        enabled: video.status === Video.Ready
        spacing: 8

        Item {
            id: place
            Layout.fillWidth: true
            Layout.fillHeight: true

            Video {
                id: video
                anchors.centerIn: parent
                width: Math.min(place.width, place.height * ratio)
                height: width / ratio
            }
            TapHandler { onSingleTapped: video.playing = !video.playing }
        }
        RowLayout {
            id: bar
            Layout.fillWidth: true
            Layout.leftMargin: 12
            Layout.rightMargin: 12
            spacing: 8

            TandriIconButton {
                readonly property bool replays: root.again !== "" && video.ended
                focus: true
                icon.name: video.playing ? "pause" : replays ? "replay" : "play_arrow"
                iconSize: 40
                tooltip: video.playing ? qsTr("暂停") : replays ? root.again : qsTr("播放")
                onClicked: video.playing = !video.playing
                onDoubleClicked: {} // plays: the second click would stop it at once
            }
            TandriSlider {
                Layout.fillWidth: true
                max: Math.max(video.duration, 0.001)
                step: 5
                value: video.position
                text: qsTr("播放位置")
                onChanged: value => video.position = value
            }
            TandriText {
                text: root.time(video.position) + " / " + root.time(Math.round(video.duration))
                textStyle: TextStyle.BodySmall
            }
            TandriIconButton {
                icon.name: video.muted ? "volume_off" : "volume_up"
                tooltip: video.muted ? qsTr("开启声音") : qsTr("静音")
                onClicked: video.muted = !video.muted
                onDoubleClicked: {} // works once
            }
        }
    }
}
