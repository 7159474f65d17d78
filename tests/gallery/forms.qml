import QtQuick
import Tandri

Rectangle {
    implicitHeight: column.height + 24
    color: Theme.palette.background

    Column {
        id: column
        y: 24
        width: parent.width
        spacing: 20

        Column {
            x: 20
            width: parent.width - 40

            TandriEditorHeader {
                width: parent.width
                icon: "medication"
                title: qsTr("记录")
                subtitle: "仅记录已确认的安排，不预设补充剂或剂量。合用前请向医生或药师核对。"
                tint: "#eaf2ec"
                foreground: "#4d6b57"
            }
            TandriFormSection {
                width: parent.width
                title: qsTr("今天")

                TandriFieldLabel { text: qsTr("记录") }
                PillChoices {
                    width: parent.width
                    selected: 1
                    options: [{ value: 0, label: qsTr("今天") }, { value: 1, label: qsTr("记录") }, { value: 2, label: qsTr("回忆") }]
                }
                TandriTextField {
                    width: parent.width
                    label: qsTr("记录")
                    hint: qsTr("记录")
                    maxLength: 60
                }
            }
            TandriFormSection {
                width: parent.width
                card: false
                title: qsTr("智能提醒")

                TandriSwitchListTile { width: parent.width; title: qsTr("智能提醒"); value: true }
                TandriRow {
                    width: parent.width
                    title: qsTr("语言")
                    subtitle: qsTr("跟随系统")
                    leading: TandriIconTile { icon: "alarm" }
                    tappable: true
                }
            }
        }
        TandriSaveBar { width: parent.width; label: qsTr("保存") }
        TandriSaveBar { width: parent.width; label: qsTr("保存"); message: qsTr("保存失败，请稍后重试") }
        TandriSaveBar {
            width: parent.width
            label: qsTr("保存")
            canSave: false
            message: Array(30).fill(qsTr("保存失败，请稍后重试")).join(" ")
            extra: TandriTextButton { text: qsTr("重试") }
        }
    }
}
