import QtQuick
import Tandri

// A photo or video on its way to the cloud. The first one of an entry stands under its name.
Column {
    id: root

    required property CloudUploadQueueScreenState screen
    required property var row // of the screen's uploads

    readonly property string spoken: row.title + " " + row.state

    width: parent?.width ?? 0
    bottomPadding: 8

    TandriText {
        width: parent.width
        visible: text
        above: 20
        leftPadding: 4
        text: root.row.heading
        size: 12.5
        weight: 600
        color: Theme.palette.textMuted
        Accessible.role: Accessible.Heading
    }
    TandriText {
        width: parent.width
        visible: text
        leftPadding: 4
        below: 8
        text: root.row.entry
        maximumLineCount: 2
        weight: 600
    }
    TandriGroup {
        width: parent.width

        TandriRow {
            leading: CloudUploadThumbnail { preview: root.row.preview }
            title: root.row.title
            subtitle: root.row.state
            footer: Column {
                TandriProgress {
                    width: parent.width
                    visible: root.row.sent >= 0
                    value: Math.max(0, root.row.sent)
                    semanticLabel: qsTr("已发送的文件字节")
                }
                TandriText {
                    width: parent.width
                    visible: text
                    above: 8
                    text: root.row.failure
                    size: 12
                    lineFactor: 1.5
                    color: Theme.palette.textMuted
                }
                Row {
                    anchors.right: parent.right

                    TandriIconButton {
                        visible: root.row.hasDraft
                        enabled: !root.screen.working
                        icon.name: "edit_note"
                        tooltip: qsTr("打开原草稿")
                        Accessible.description: root.spoken
                        onClicked: root.screen.openDraft(root.row.entryId)
                    }
                    TandriIconButton {
                        visible: root.row.atWork
                        enabled: !root.screen.stopping
                        icon.name: "pause_circle"
                        tooltip: qsTr("暂停此项")
                        Accessible.description: root.spoken
                        onClicked: root.screen.pause(root.row.id)
                    }
                    TandriIconButton {
                        visible: root.row.continuable
                        enabled: root.row.mayGoOn && !root.screen.running && !root.screen.working
                        icon.name: root.row.removal ? "refresh" : "upload"
                        tooltip: root.row.removal ? qsTr("重试移除副本") : qsTr("继续上传")
                        Accessible.description: root.spoken
                        onClicked: root.screen.continueOne(root.row.id)
                    }
                    TandriIconButton {
                        visible: root.row.removable
                        enabled: !root.screen.running && !root.screen.working
                        icon.name: "delete"
                        tooltip: qsTr("移除上传副本")
                        Accessible.description: root.spoken
                        onClicked: root.screen.remove(root.row.id)
                    }
                }
            }
        }
    }
}
