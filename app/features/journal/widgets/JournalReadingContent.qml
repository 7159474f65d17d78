pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// An entry as it is read. All of it is text that can be selected; pictures and check boxes stand in it.
TandriSurface {
    id: root

    property string dateLabel
    property string metaLabel
    property alias milestone: reading.milestone
    property alias body: reading.body
    property alias media: reading.media // what the view of each attachment is given
    property string privacyLabel // without it there is no footer
    property string updatedLabel
    property string footerIcon: "lock"
    property bool canTick: false
    // Shows an attachment: `modelData` has it, and its place among all as `media`. It is as high as it likes.
    property Component mediaView: JournalReadingMedia { onClicked: root.openMedia(modelData.media) }

    signal doubleTap()
    signal toggleChecklist(int segment, int line)
    signal openMedia(int index)
    signal openLink(string address)

    Layout.fillWidth: true
    implicitWidth: 320
    implicitHeight: column.height + 2 * column.y
    radius: 26
    raised: true

    TapHandler { onDoubleTapped: root.doubleTap() }

    ColumnLayout {
        id: column
        x: root.width < 480 ? 20 : 28
        y: x
        width: root.width - 2 * x
        spacing: 0

        RowLayout {
            spacing: 12

            TandriIconTile {
                Layout.alignment: Qt.AlignTop
                icon: "auto_stories"
                tint: Theme.palette.primarySoft
                foreground: Theme.palette.primary
            }
            ColumnLayout {
                spacing: 2

                TandriText {
                    Layout.fillWidth: true
                    text: root.dateLabel
                    size: 18
                    weight: 800
                    lineFactor: 1.4
                    Accessible.role: Accessible.Heading
                }
                TandriText {
                    Layout.fillWidth: true
                    visible: text.trim() !== ""
                    text: root.metaLabel
                    size: 12.5
                    color: Theme.palette.textMuted
                }
            }
        }
        SelectableText {
            id: passage
            Layout.fillWidth: true
            Layout.topMargin: root.milestone.trim() ? 28 : 18
            visible: !reading.isEmpty
            size: 16.5
            Accessible.name: qsTr("日记正文")
            Component.onCompleted: reading.view = passage
            onLinkActivated: address => root.openLink(address)

            TapHandler { onDoubleTapped: root.doubleTap() } // the one around hears only what the text leaves it

            Repeater {
                model: reading.figures

                JournalReadingFigure {
                    place: reading.places[index] ?? Qt.rect(0, 0, 0, 0)
                    mediaView: root.mediaView
                    canTick: root.canTick
                    onMediaHeightChanged: reading?.setMediaHeight(row.media, mediaHeight)
                    onRowChanged: if (row.media !== undefined) reading?.setMediaHeight(row.media, mediaHeight)
                    onToggle: root.toggleChecklist(row.segment, row.line)
                    onOpenLink: root.openLink(row.text)
                }
            }
        }
        JournalReadingText { id: reading }
        TandriDivider {
            Layout.fillWidth: true
            Layout.topMargin: 20
            visible: footer.visible
        }
        RowLayout {
            id: footer
            Layout.topMargin: 14
            visible: root.privacyLabel !== ""
            spacing: 6

            TandriIcon {
                Layout.alignment: Qt.AlignTop
                name: root.footerIcon
                size: 16
                color: Theme.palette.textMuted
            }
            TandriText {
                Layout.fillWidth: true
                text: root.privacyLabel + (root.updatedLabel.trim() ? " · " + root.updatedLabel : "")
                size: 12
                color: Theme.palette.textMuted
            }
        }
    }
}
