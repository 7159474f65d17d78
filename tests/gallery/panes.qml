import QtQuick
import QtQuick.Layouts
import Tandri

Rectangle {
    id: root

    color: Theme.palette.background
    implicitHeight: column.height + 40

    Column {
        id: column
        y: 20
        width: parent.width
        spacing: 20

        Repeater {
            model: [false, true]
            TandriMasterDetail {
                id: panes
                required property bool modelData
                width: column.width
                height: 520
                selected: modelData
                master: TandriPage {
                    title: qsTr("回忆")
                    TandriMemoryOverview {
                        Layout.fillWidth: true
                        split: panes.split
                        title: qsTr("回忆")
                        subtitle: qsTr("选择一篇回忆")
                        narrowHeader: TandriText { text: qsTr("回忆"); size: 24; weight: 700 }
                    }
                }
                detail: TandriMemoryPlaceholder {
                    unavailable: panes.selected
                    hasBack: panes.selected
                }
            }
        }
        TandriAdaptiveColumns {
            x: 20
            width: column.width - 40
            primary: TandriIllustratedNote {
                title: qsTr("选择一篇回忆")
                body: qsTr("记录可能已删除或撤回分享，家庭成员身份变化也会影响访问。")
                illustration: "assets/illustrations/tandri_memory_book.png"
            }
            secondary: TandriSurface { implicitHeight: 60 }
        }
    }
}
