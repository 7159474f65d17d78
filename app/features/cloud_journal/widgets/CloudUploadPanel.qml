pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The photos and videos of a draft: they are looked at, put in order and removed, and where photos can be sent,
// also added and replaced.
ColumnLayout {
    id: root

    required property CloudJournalEditorScreenState editor

    readonly property CloudDraftMedia media: editor.attachments

    spacing: 0

    component MoveButton: TandriIconButton {
        property bool atEnd

        // Who has moved a photo all the way stays beside it.
        onEnabledChanged: if (focus && atEnd) nextItemInFocusChain().forceActiveFocus(focusReason)
    }

    TandriSectionHeader {
        Layout.fillWidth: true
        title: qsTr("照片与视频")
        trailing: RowLayout {
            spacing: 0

            TandriText {
                Layout.fillWidth: true // large ones take two lines
                text: root.media.count
                size: 12
                color: Theme.palette.textMuted
            }
            TandriIconButton {
                visible: PlatformCapabilities.cloudMediaUpload
                enabled: root.editor.canPublish && !root.media.adding
                icon.name: "add_photo_alternate"
                tooltip: qsTr("添加照片")
                onClicked: root.media.addPhotos()
            }
            TandriIconButton {
                enabled: !root.media.attached.listing
                icon.name: "refresh"
                tooltip: qsTr("刷新上传状态")
                onClicked: root.media.refresh()
            }
        }
    }
    LiveText {
        Layout.fillWidth: true
        Layout.bottomMargin: 8
        visible: text !== ""
        text: root.media.error
        size: 13
        color: Theme.palette.alert
    }
    TandriGroup {
        CloudUploadNetworkControls {}
        LazyColumn {
            width: parent.width
            model: root.media.rows

            delegate: LazyRow { // of CloudDraftMedia
                id: item

                leading: Item {
                    readonly property bool known: item.row.place >= 0 && item.row.place < root.media.attached.all.length

                    implicitWidth: 64
                    implicitHeight: 64

                    CloudUploadThumbnail {
                        visible: !parent.known
                        preview: item.row.preview
                    }
                    CloudMediaTile {
                        anchors.fill: parent
                        visible: parent.known
                        radius: 8
                        media: root.media.attached
                        place: item.row.place
                    }
                }
                title: row.title
                subtitle: row.state ?? ""
                footer: RowLayout { // the tab key goes through it as one reads
                    spacing: 0

                    Item { Layout.fillWidth: true }
                    MoveButton {
                        atEnd: item.row.first
                        enabled: root.editor.canPublish && !atEnd
                        icon.name: "arrow_upward"
                        tooltip: qsTr("前移附件")
                        onClicked: root.media.move(item.row.id, -1)
                    }
                    MoveButton {
                        atEnd: item.row.last
                        enabled: root.editor.canPublish && !atEnd
                        icon.name: "arrow_downward"
                        tooltip: qsTr("后移附件")
                        onClicked: root.media.move(item.row.id, 1)
                    }
                    TandriIconButton {
                        visible: PlatformCapabilities.cloudMediaUpload
                        enabled: root.editor.canPublish && !root.media.adding
                        icon.name: "find_replace"
                        tooltip: qsTr("替换附件")
                        onClicked: root.media.addPhotos(item.row.id)
                    }
                    TandriIconButton {
                        enabled: root.editor.canPublish
                        icon.name: "delete"
                        tooltip: item.row.place < 0 ? qsTr("移除上传副本") : qsTr("移除已有附件")
                        onClicked: root.media.remove(item.row.id)
                    }
                }
            }
        }
    }
}
