import QtQuick
import Tandri

// A video of the journal, if its file is still as it was recorded.
Item {
    id: root

    required property journalAttachment media

    JournalFile {
        id: file
        media: root.media
    }
    MissingMedia { visible: file.missing }
    VideoView {
        anchors.fill: parent
        visible: !file.missing
        file: file.path
        failure: qsTr("视频暂时无法播放")
    }
}
