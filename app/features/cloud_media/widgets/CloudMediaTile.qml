pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// A small picture of a photo or video, which opens it.
CrispRectangle {
    id: root

    property alias media: medium.of
    property alias place: medium.place // among those of the entry, from 0

    readonly property var about: media.all[place] ?? {}
    readonly property bool loading: medium.status === CloudPrivateMedia.Loading

    color: Theme.palette.primarySoft
    border.width: 0

    CloudPrivateMedia {
        id: medium
        preview: true
        seen: root.visible
    }
    Repeater {
        model: medium.file ? 1 : 0

        Photo {
            anchors.fill: parent
            file: medium.file
            radius: root.radius
            onStatusChanged: if (status === Photo.Failed) medium.giveUp()
        }
    }
    TandriSpinner {
        anchors.centerIn: parent
        visible: root.loading
    }
    TandriIcon {
        anchors.centerIn: parent
        visible: medium.status === CloudPrivateMedia.Locked || medium.status === CloudPrivateMedia.Failed
        name: medium.status === CloudPrivateMedia.Locked ? "lock" : "broken_image"
        color: Theme.palette.textMuted
    }
    Rectangle { // so that the sign is seen on snow, too
        anchors.centerIn: parent
        width: 50
        height: 50
        radius: 25
        visible: (root.about.isVideo ?? false) && [CloudPrivateMedia.Ready, CloudPrivateMedia.Offered].includes(medium.status)
        color: "#80000000"

        TandriIcon {
            anchors.centerIn: parent
            name: "play_circle"
            filled: true
            size: 46
            color: "white"
        }
    }
    TapArea {
        id: tap
        anchors.fill: parent
        radius: root.radius
        text: root.about.label ?? ""
        onClicked: root.media.open(root.place)

        TandriTooltip {
            control: tap
            text: medium.status === CloudPrivateMedia.Failed ? qsTr("影像暂不可读取，点开重试") : ""
        }
    }
}
