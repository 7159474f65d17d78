pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What is on its way to the cloud, as a small square.
CrispRectangle {
    id: root

    required property var preview // { icon, file, sha256, width }; only an icon when there is no file to show

    implicitWidth: 64
    implicitHeight: 64
    radius: 8
    color: Theme.palette.secondarySoft
    border.width: 0

    TandriIcon {
        anchors.centerIn: parent
        visible: photo.status !== Photo.Ready
        name: photo.status === Photo.Failed && photo.file ? "broken_image" : root.preview.icon
        size: 26
        color: Theme.palette.textMuted
    }
    Photo {
        id: photo
        anchors.fill: parent
        file: root.preview.file
        sha256: root.preview.sha256
        copyWidth: root.preview.width
        radius: root.radius
    }
}
