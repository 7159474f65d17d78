import QtQuick
import Tandri

// A photo or video in an entry that is read: in its own shape, in the middle.
Item {
    id: root

    required property var modelData // see JournalReadingContent.mediaView

    signal clicked()

    implicitHeight: view.height

    JournalInlineMediaView {
        id: view
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.round(Math.min(parent.width, 300 * media.ratio))
        height: Math.round(implicitHeight)
        media: root.modelData.attachment
        radius: 18
        tappable: true
        onClicked: root.clicked()
    }
}
