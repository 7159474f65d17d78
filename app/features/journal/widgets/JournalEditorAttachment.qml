import QtQuick
import Tandri

// An attachment of an entry that is being written.
TandriSurface {
    id: root

    required property JournalEditorPart part
    readonly property var row: part.row

    implicitHeight: column.height + 2
    radius: 18

    Column {
        id: column
        x: 1
        y: 1
        width: parent.width - 2

        Row {
            anchors.right: parent.right
            TandriIconButton {
                enabled: !root.part.screen.busy && root.row.canMoveUp
                icon.name: "arrow_upward"
                tooltip: qsTr("前移附件")
                onClicked: root.part.screen.move(root.row.index, true)
            }
            TandriIconButton {
                enabled: !root.part.screen.busy && root.row.canMoveDown
                icon.name: "arrow_downward"
                tooltip: qsTr("后移附件")
                onClicked: root.part.screen.move(root.row.index, false)
            }
            TandriIconButton {
                enabled: !root.part.screen.busy
                icon.name: "close"
                foreground: Theme.palette.alert
                tooltip: qsTr("移除附件")
                onClicked: root.part.screen.remove(root.row.index)
            }
        }
        TandriTextField {
            width: parent.width
            enabled: !root.part.screen.busy
            compact: true
            text: root.row.caption
            hint: qsTr("添加图片说明（可选）")
            onChanged: text => root.part.screen.setCaption(root.row.index, text)
        }
    }
}
