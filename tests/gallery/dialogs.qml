import QtQuick
import QtQuick.Layouts
import Tandri

Rectangle {
    id: root

    implicitHeight: flow.height + 24
    color: Theme.palette.background

    component Question: TandriDialog {
        width: Math.min(implicitWidth, flow.width)
    }

    Flow {
        id: flow
        width: parent.width

        Question {
            title: qsTr("放弃未保存的修改？")
            text: qsTr("当前填写的内容尚未保存，离开后不会保留。已保存的记录不受影响。")
            actions: [
                TandriTextButton { text: qsTr("放弃并离开") },
                TandriFilledButton { text: qsTr("继续编辑") }
            ]
        }
        Question {
            title: "Three actions"
            actions: [
                TandriTextButton { text: qsTr("取消") },
                TandriTextButton { text: qsTr("删除"); enabled: false },
                TandriFilledButton { text: qsTr("继续编辑"); icon.name: "edit" }
            ]
        }
        Question {
            title: "A form with a title that is too long for one line"
            actions: [
                TandriTextButton { text: qsTr("取消") },
                TandriFilledButton { text: qsTr("继续编辑") }
            ]
            TandriTextField { Layout.fillWidth: true; label: "Name"; hint: "Anna" }
        }
        Question {
            text: "Without a title or actions"
        }
        Question {
            height: 190
            title: "In a low window"
            text: "The text scrolls above the actions. ".repeat(20)
            actions: [
                TandriTextButton { text: qsTr("取消") },
                TandriFilledButton { text: qsTr("继续编辑") }
            ]
        }
        Question {
            height: 150
            title: "In a very low window"
            text: "All of it scrolls. ".repeat(20)
            actions: TandriFilledButton { text: qsTr("继续编辑") }
        }
        TandriSimpleDialog {
            width: Math.min(implicitWidth, flow.width)
            title: "A choice"
            TandriSimpleDialogOption { text: "Anna"; icon.name: "face" }
            TandriSimpleDialogOption {
                text: "Ben"
                icon.name: "face"
                subtitle: "A second line that explains the choice a little further"
            }
        }
    }
}
