pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// One entry on a timeline.
Item {
    id: root

    required property var row // { date, kind, title, milestone, media, count }; media are the first of all that it has
    property bool selected: false

    signal tap()

    implicitHeight: card.height + 12

    TandriSurface {
        id: card
        width: parent.width
        height: content.implicitHeight + 32
        raised: true
        color: root.selected ? Theme.palette.adaptSurface(Theme.palette.primarySoft) : Theme.palette.card
        border.width: root.selected ? 1.2 : 1
        border.color: root.selected ? Theme.palette.primaryMuted : Theme.palette.border

        TapArea {
            anchors.fill: parent
            radius: card.radius
            text: root.row.title
            Accessible.description: [root.row.date, root.row.kind, root.row.milestone].join(" ")
            Accessible.selectable: true
            Accessible.selected: root.selected
            onClicked: root.tap()
        }
        ColumnLayout {
            id: content
            x: 18
            y: 16
            width: parent.width - 36
            spacing: 0

            Item { // the kind stands at the end of the line, or below where there is no room
                readonly property bool joined: date.implicitWidth + 12 + kind.width <= width

                Layout.fillWidth: true
                implicitHeight: date.height + (joined ? 0 : kind.height)

                TandriText {
                    id: date
                    width: parent.width
                    text: root.row.date
                    size: 12
                    color: Theme.palette.textMuted
                    Accessible.ignored: true
                }
                TandriText {
                    id: kind
                    x: parent.joined ? parent.width - width : 0
                    y: parent.joined ? 0 : date.height
                    text: root.row.kind
                    size: 12
                    weight: 600
                    color: Theme.palette.secondary
                    Accessible.ignored: true
                }
            }
            TandriText {
                Layout.fillWidth: true
                above: 6
                text: root.row.title
                written: true
                size: 17
                weight: 600
                lineFactor: 1.45
                maximumLineCount: 3
                Accessible.ignored: true
            }
            JournalMilestonePill {
                Layout.topMargin: 8
                Layout.maximumWidth: content.width
                visible: text
                text: root.row.milestone
            }
            Row {
                Layout.topMargin: 12
                visible: root.row.media.length > 0
                spacing: 8

                Repeater {
                    model: root.row.media
                    JournalMediaTile {
                        required property journalAttachment modelData

                        width: (content.width - 16) / 3
                        height: width
                        radius: 12
                        media: modelData
                    }
                }
            }
            TandriText {
                Layout.fillWidth: true
                above: 8
                visible: root.row.count > root.row.media.length
                text: AppText.fill(qsTr("共 {0} 个附件"), [root.row.count])
                size: 12
                color: Theme.palette.textMuted
            }
        }
    }
}
