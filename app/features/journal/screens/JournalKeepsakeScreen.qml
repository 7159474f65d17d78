import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property JournalKeepsakeScreenState screen

    title: screen.title
    maxWidth: 700
    actions: Row {
        readonly property bool hasRoom: root.width >= 380 * Theme.textFactor

        visible: root.screen.entries.count > 0

        TandriSpinner {
            anchors.verticalCenter: parent.verticalCenter
            visible: root.screen.exporting
        }
        TandriTextButton {
            visible: parent.hasRoom
            enabled: !root.screen.exporting
            icon.name: root.screen.exporting ? "" : "ios_share"
            text: qsTr("导出纪念册")
            onClicked: root.screen.exportPrintable()
        }
        TandriIconButton {
            visible: !parent.hasRoom && !root.screen.exporting
            icon.name: "ios_share"
            tooltip: qsTr("导出纪念册")
            onClicked: root.screen.exportPrintable()
        }
    }

    TandriSurface {
        Layout.fillWidth: true
        implicitHeight: cover.height + 56
        radius: 28
        raised: true
        color: Theme.palette.adaptCardSurface("#f7e8ec")

        Column {
            id: cover
            x: 24
            y: 28
            width: parent.width - 48
            spacing: 6

            TandriNightArt {
                anchors.horizontalCenter: parent.horizontalCenter
                height: 84
                source: "qrc:/assets/illustrations/tandri_memory_book.png"
                Accessible.ignored: true
            }
            TandriText {
                width: parent.width
                text: root.screen.month
                size: 12.5
                weight: 700
                font.letterSpacing: 1
                color: Theme.palette.primary
                horizontalAlignment: Text.AlignHCenter
            }
            TandriText {
                width: parent.width
                text: root.screen.heading
                size: 22
                weight: 800
                lineFactor: 1.4
                horizontalAlignment: Text.AlignHCenter
                Accessible.role: Accessible.Heading
            }
            TandriText {
                width: parent.width
                text: root.screen.counts
                size: 13
                color: Theme.palette.textMuted
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    LazyColumn {
        Layout.fillWidth: true
        model: root.screen.entries

        delegate: Item {
            id: entry

            required property var row

            implicitHeight: content.height + 16

            JournalReadingContent {
                id: content
                y: 16
                width: parent.width
                dateLabel: entry.row.date
                metaLabel: entry.row.about
                milestone: entry.row.milestone
                body: entry.row.body
                media: entry.row.media
                onOpenMedia: index => root.screen.openMedia(entry.row.place, index)
                onOpenLink: address => root.screen.openAddress(address)
            }
        }
    }
}
