import QtQuick
import Tandri

// One export: how it stands, and what can be done with it.
Item {
    id: root

    required property var row // as in cloudExportCard()
    required property CloudExportScreenState screen

    readonly property bool downloading: screen.downloading === row.id
    readonly property bool interrupted: row.ready && screen.interrupted === row.id
    readonly property bool narrow: width < 320 * Theme.textFactor // no room beside the name
    readonly property var looks: ({
        ready: ["package_2", Theme.palette.secondarySoft, Theme.palette.secondary],
        invalidated: ["history", Theme.palette.primarySoft, Theme.palette.primary],
        waiting: ["hourglass_top", Theme.palette.tertiarySoft, Theme.palette.tertiary]
    })[row.look]

    function passFocus() { // the keyboard stays with the download
        const [before, now] = progress.visible ? [fetch, progress.button] : [progress.button, fetch]
        if (before.focus)
            now.forceActiveFocus(before.focusReason)
    }

    implicitHeight: card.height + 12

    TandriGroup {
        id: card
        width: parent.width

        TandriRow {
            id: head
            leading: TandriIconTile {
                icon: root.looks[0]
                tint: root.looks[1]
                foreground: root.looks[2]
            }
            title: root.row.baby
            subtitle: root.row.dates
            trailing: root.narrow ? null : standing
            footer: Column {
                spacing: 4

                Slot { item: root.narrow ? standing : null }
                TandriText {
                    width: parent.width
                    visible: text
                    text: root.row.details
                    size: 12.5
                    lineFactor: 1.6
                    color: Theme.palette.textMuted
                }
                TandriText {
                    width: parent.width
                    visible: root.row.changed
                    text: qsTr("原记录已有变化，请按新内容重新生成。")
                    size: 12.5
                    lineFactor: 1.6
                    color: Theme.palette.primary
                }
                CloudExportProgress {
                    id: progress

                    readonly property bool needed: root.downloading || root.interrupted

                    width: parent.width
                    visible: needed
                    screen: root.screen
                    onVisibleChanged: if (visible === needed) root.passFocus() // else the whole page goes or comes
                }
                Flow {
                    x: -12 // the labels stand under the other texts
                    width: parent.width + 12
                    visible: !root.downloading
                    enabled: !root.screen.working

                    TandriTextButton {
                        id: fetch
                        visible: root.row.ready && !root.interrupted
                        icon.name: "download"
                        text: qsTr("下载并分享")
                        Accessible.description: head.title + " " + head.subtitle
                        onClicked: root.screen.fetch(root.row.id)
                    }
                    TandriTextButton {
                        visible: root.row.unconfirmed
                        text: qsTr("核对并继续")
                        Accessible.description: head.title + " " + head.subtitle
                        onClicked: root.screen.goOn(root.row.id)
                    }
                    TandriTextButton {
                        visible: !root.row.ended
                        text: root.row.cancelling ? qsTr("继续取消") : qsTr("取消导出")
                        Accessible.description: head.title + " " + head.subtitle
                        onClicked: root.screen.cancel(root.row.id)
                    }
                }
            }

            TandriChip {
                id: standing
                text: root.row.label
                color: root.looks[1]
                foreground: root.looks[2]
                onParentChanged: width = undefined // each place has its own
            }
        }
    }
}
