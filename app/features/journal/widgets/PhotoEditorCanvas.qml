pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The photo that is being edited, as large as there is room. A drag draws the crop, or another mask.
Item {
    id: root

    required property JournalPhotoEditorScreenState screen

    Item {
        id: canvas
        objectName: "photo-editor-canvas"
        anchors.centerIn: parent
        width: Math.max(1, Math.floor(Math.min(root.width, root.height * root.screen.ratio))) // whole pixels
        height: Math.max(1, Math.round(width / root.screen.ratio))
        clip: true
        Accessible.role: Accessible.Graphic
        Accessible.name: root.screen.comparing ? qsTr("编辑前照片") : qsTr("照片编辑预览")

        PhotoEditorPicture {
            anchors.fill: parent
            photo: root.screen.photo
            part: root.screen.part
            brightness: root.screen.brightness
            warmth: root.screen.warmth
        }
        Repeater {
            model: root.screen.masks
            Rectangle {
                required property rect modelData
                x: modelData.x * canvas.width
                y: modelData.y * canvas.height
                width: modelData.width * canvas.width
                height: modelData.height * canvas.height
                color: root.screen.maskColor
            }
        }
        CropFrame {
            anchors.fill: parent
            visible: root.screen.cropping
            crop: root.screen.crop
        }
    }
    MouseArea { // also beside the photo: a drag from there begins at its edge
        function place(mouse: var): point {
            const at = mapToItem(canvas, mouse.x, mouse.y)
            return Qt.point(at.x / canvas.width, at.y / canvas.height)
        }

        anchors.fill: parent
        enabled: root.screen.draws
        preventStealing: true
        cursorShape: enabled ? Qt.CrossCursor : Qt.ArrowCursor
        onPressed: mouse => root.screen.startArea(place(mouse))
        onPositionChanged: mouse => root.screen.drawArea(place(mouse))
        onReleased: root.screen.letGo()
        onCanceled: root.screen.letGo()
    }
}
