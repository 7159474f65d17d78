import QtQuick
import Tandri

// What has become of a draft, beside its date. It keeps the room for `kept`, what it says in every pause:
// the page must not hop while somebody writes.
Row {
    id: root

    property alias icon: mark.name
    property alias text: words.text
    property alias color: mark.color
    property alias kept: room.text
    property real maximumWidth

    height: Math.max(40, room.height, words.height)
    spacing: 6

    TandriIcon {
        id: mark
        anchors.verticalCenter: parent.verticalCenter
        size: 16
        color: Theme.palette.textMuted
    }
    TandriText {
        id: room
        visible: false
        width: words.width
        size: words.size
    }
    LiveText {
        id: words
        anchors.verticalCenter: parent.verticalCenter
        width: Math.min(root.maximumWidth - mark.width - root.spacing,
            1 + Math.max(Theme.textWidth(root.kept, font), Theme.textWidth(text, font)))
        size: 12.5
        color: Theme.palette.textMuted
    }
}
