pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// All sessions by day. Each can be deleted: by a finger's swipe at once, else after a question.
ColumnLayout {
    id: root

    spacing: 0

    KickHistory { id: history }

    Column {
        Layout.fillWidth: true
        visible: history.days.count === 0

        BabyIllustration {
            anchors.horizontalCenter: parent.horizontalCenter
            height: 240
            asset: "assets/illustrations/tandri_memory_book.png"
            semanticLabel: qsTr("还没有胎动记录")
        }
        TandriText {
            width: parent.width
            above: 8
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("还没有记录")
            size: 16
            weight: 700
        }
        TandriText {
            width: parent.width
            above: 4
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("完成第一次记录后，这里会按日期整理")
            size: 13
            color: Theme.palette.textMuted
        }
    }
    LazyColumn {
        id: days

        Layout.fillWidth: true
        model: history.days
        delegate: Column {
            id: day

            required property var row // { day, kicks, reached, sessions }

            TandriSectionHeader {
                width: parent.width
                title: day.row.day
                trailing: TandriChip {
                    text: AppText.fill(qsTr("共 {0} 次"), [day.row.kicks])
                    color: day.row.reached ? Theme.palette.secondarySoft : Theme.palette.muted
                    foreground: day.row.reached ? Theme.palette.secondary : Theme.palette.textMuted
                }
            }
            TandriGroup {
                id: group
                width: parent.width

                Repeater {
                    model: day.row.sessions
                    onItemRemoved: (index, item) => days.passFocusOn(item)

                    KickHistoryRow {
                        width: parent?.width ?? 0
                        radius: group.innerRadius
                        onSwiped: byFinger ? history.remove(row.id) : history.askToRemove(row.id)
                        onDeleteAsked: history.askToRemove(row.id)
                    }
                }
            }
        }
    }
    TandriFootnote {
        visible: history.days.count > 0
        text: qsTr("左滑可删除单条记录。")
    }
}
