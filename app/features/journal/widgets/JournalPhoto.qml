pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// A photo of the journal, if its file is still as it was recorded.
Photo {
    id: root

    required property journalAttachment media

    file: media.file
    sha256: media.sha256

    Repeater { // most photos of a long list need neither
        model: root.late ? 1 : 0
        TandriSpinner { anchors.centerIn: parent }
    }
    Repeater {
        model: root.status === Photo.Failed ? 1 : 0
        MissingMedia {}
    }
}
