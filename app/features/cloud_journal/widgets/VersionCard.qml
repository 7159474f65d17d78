import QtQuick
import Tandri

// One of the two versions of an entry between which the user chooses.
TandriSurface {
    id: root

    required property var version // { caption, audience, title, body, attribution }
    required property CloudEntryMedia media

    implicitHeight: texts.height + 30
    radius: 20

    Column {
        id: texts
        x: 16
        y: 14
        width: root.width - 32
        spacing: 8

        TandriText {
            width: parent.width
            text: root.version.caption ?? ""
            size: 12.5
            color: Theme.palette.textMuted
        }
        TandriText {
            width: parent.width
            visible: text
            text: readers.names
            size: 12.5
            color: Theme.palette.textMuted

            JournalAudienceNames {
                id: readers
                audience: root.version.audience ?? {}
            }
        }
        TandriText {
            width: parent.width
            visible: text
            text: root.version.title ?? ""
            size: 15
            weight: 600
        }
        SelectableText {
            width: parent.width
            visible: text
            text: root.version.body ?? ""
            size: 15
        }
        CloudAIAttributionView {
            width: parent.width
            attribution: root.version.attribution ?? {}
        }
        CloudMediaGallery {
            width: parent.width
            media: root.media
        }
    }
}
