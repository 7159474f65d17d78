import QtQuick
import Tandri

// An entry or draft in a list of the cloud's journal, below its month where that begins.
Column {
    id: root

    required property var row // from cloudEntryRow or cloudDraftRow
    property bool selected: false
    property int titleMaxLines: 2

    signal tap()

    bottomPadding: 10

    TandriSectionHeader {
        width: parent.width
        visible: title
        title: root.row.month ?? ""
    }
    TandriGroup {
        width: parent.width

        TandriRow {
            leading: TandriIconTile {
                icon: root.row.icon
                tint: root.row.conflicting ? Theme.palette.tertiarySoft : Theme.palette.primarySoft
                foreground: root.row.conflicting ? Theme.palette.tertiary : Theme.palette.primary
            }
            title: root.row.title
            titleMaxLines: root.titleMaxLines
            subtitle: root.row.details
            selected: root.selected
            tappable: true
            onTap: root.tap()
            footer: Column {
                spacing: 8

                TandriText {
                    width: parent.width
                    visible: text
                    text: root.row.author ?? ""
                    size: 12
                    color: Theme.palette.textMuted
                }
                JournalVisibilityBadge {
                    width: Math.min(implicitWidth, parent.width)
                    text: root.row.badge
                    icon: root.row.badgeIcon
                    pending: root.row.pending ?? false
                }
                TandriText {
                    width: parent.width
                    visible: text
                    text: root.row.text ?? ""
                    size: 13
                    lineFactor: 1.5
                    maximumLineCount: 2
                    objectName: "beginning"
                    color: Theme.palette.textMuted
                }
            }
        }
    }
}
