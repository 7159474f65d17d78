pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The photos of a post that is being written.
Flow {
    id: root

    required property CommunityComposerState screen

    Layout.fillWidth: true
    spacing: 8

    Repeater {
        model: root.screen.photos

        CrispRectangle {
            id: tile

            required property var row // { id, medium }

            width: 92
            height: 92
            radius: 14
            color: Theme.palette.muted
            border.width: 0
            Accessible.role: Accessible.Graphic
            Accessible.name: qsTr("照片")

            CommunityPicture {
                anchors.fill: parent
                medium: tile.row.medium
                radius: tile.radius
            }
            TandriIconButton {
                anchors.right: parent.right
                visible: !root.screen.locked
                variant: ButtonVariant.Secondary
                minimumWidth: 32
                minimumHeight: 32
                radius: 16
                iconSize: 18
                icon.name: "close"
                tooltip: qsTr("移除此附件")
                onClicked: root.screen.removePhoto(tile.row.id)
            }
        }
    }
}
