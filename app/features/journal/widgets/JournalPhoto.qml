import QtQuick
import Tandri

// A photo of the journal, if its file is still as it was recorded.
Photo {
    id: root

    required property journalAttachment media

    file: media.file
    sha256: media.sha256

    TandriSpinner {
        anchors.centerIn: parent
        visible: root.status === Photo.Loading
    }
    MissingMedia { visible: root.status === Photo.Failed }
}
