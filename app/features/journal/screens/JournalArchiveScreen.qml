pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property JournalArchiveScreenState screen

    readonly property bool isEmpty: !screen.loading && !screen.unread && screen.entries.count === 0

    title: screen.isBin ? qsTr("回收站") : qsTr("草稿箱")
    maxWidth: 680

    TandriLoading { visible: root.screen.loading }
    TandriTextButton {
        Layout.alignment: Qt.AlignHCenter
        Layout.bottomMargin: 12
        visible: root.screen.unread
        icon.name: "refresh"
        text: qsTr("读取失败，重试")
        onClicked: root.screen.retry()
    }
    Item {
        Layout.fillWidth: true
        Layout.fillHeight: root.isEmpty
        implicitHeight: notice.height
        visible: root.isEmpty

        Column {
            id: notice
            width: parent.width
            anchors.centerIn: parent
            spacing: 14

            TandriIconTile {
                anchors.horizontalCenter: parent.horizontalCenter
                icon: root.screen.isBin ? "delete" : "edit_note"
            }
            TandriText {
                width: parent.width
                text: root.screen.isBin ? qsTr("回收站是空的") : qsTr("还没有未完成的草稿")
                size: 14.5
                color: Theme.palette.textMuted
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    TandriGroup {
        visible: root.screen.entries.count > 0

        LazyColumn {
            id: list
            width: parent.width
            model: root.screen.entries
            Keys.onUpPressed: event => event.accepted = moveFocus(-1)
            Keys.onDownPressed: event => event.accepted = moveFocus(1)

            delegate: LazyRow { // { id, title, date }
                id: entry

                leading: TandriIconTile { icon: root.screen.isBin ? "auto_stories" : "edit_note" }
                title: row.title
                titleMaxLines: 2
                subtitle: row.date
                tappable: !root.screen.isBin
                trailing: TandriIconButton {
                    icon.name: root.screen.isBin ? "restore_from_trash" : "delete"
                    ringInset: 3
                    foreground: Theme.palette.textMuted
                    tooltip: root.screen.isBin ? qsTr("恢复记录") : qsTr("丢弃草稿")
                    Accessible.description: entry.title
                    onClicked: root.screen.takeOut(entry.row.id)
                }
                onTap: root.screen.open(row.id)
                Keys.onDeletePressed: event => {
                    event.accepted = !root.screen.isBin
                    if (event.accepted && !event.isAutoRepeat)
                        root.screen.takeOut(row.id)
                }
            }
        }
    }
    TandriFootnote {
        visible: root.screen.entries.count > 0
        text: root.screen.isBin ? qsTr("恢复后仍然仅自己可见。") : qsTr("未保存的内容将丢失；已保存的原记录不变。")
    }
}
