import QtQuick
import Tandri

Rectangle {
    implicitHeight: frame.height + 48
    color: Theme.palette.background

    TandriPageFrame {
        id: frame
        x: 16
        y: 24
        width: parent.width - 32

        Column {
            width: parent.width

            TandriCompactHeader {
                width: parent.width
                eyebrow: qsTr("岚栖回忆")
                title: qsTr("把小日常，岚栖收藏。")
                subtitle: "2024.05.20 · 12:30"
                footer: Row {
                    spacing: 8
                    TandriOutlinedButton { text: qsTr("取消") }
                    TandriFilledButton { text: qsTr("保存") }
                }
            }
            TandriSectionHeader {
                width: parent.width
                title: qsTr("今天")
                trailing: TandriIconButton { icon.name: "add"; tooltip: qsTr("添加") }
            }
            TandriGroup {
                width: parent.width
                TandriRow {
                    width: parent.width
                    title: qsTr("生长记录")
                    subtitle: "05/20 12:30 · 3.42 kg"
                    leading: TandriIconTile { icon: "monitor_weight" }
                    tappable: true
                    selected: true
                }
                TandriRow {
                    width: parent.width
                    title: "A long title that does not fit in a single line of a narrow window " + qsTr("今天")
                    titleMaxLines: 1
                    subtitle: "A subtitle that says rather more than one line can hold, so it wraps onto the next one"
                    leading: TandriIconTile { icon: "notifications"; tint: "#f7e8ec"; foreground: "#945568" }
                    trailing: TandriText { text: "A trailing text that is wider than half of the whole row"; size: 13 }
                    tappable: true
                }
                TandriRow {
                    width: parent.width
                    visible: false
                    title: "hidden"
                }
                TandriRow {
                    width: parent.width
                    title: qsTr("删除")
                    leading: TandriIconTile { icon: "delete"; tint: "#fbeaec"; foreground: "#ab4149" }
                    tappable: true
                    enabled: false
                }
                TandriRow {
                    width: parent.width
                    title: qsTr("今天")
                    leading: TandriIconTile { icon: "favorite"; tint: "#ffffff" }
                    footer: TandriOutlinedButton { text: qsTr("保存") }
                    selected: true
                }
                FoldingRow {
                    title: qsTr("今天")
                    leading: TandriIconTile { icon: "devices" }
                    open: true
                    body: TandriText {
                        leftPadding: 16
                        below: 16
                        text: "What belongs to the row stands under it"
                    }
                }
            }
            TandriFootnote {
                width: parent.width
                text: "A footnote explains the group above it, in small and quiet letters, and takes as many lines as it needs to do so."
            }
            TandriSectionHeader {
                width: parent.width
                title: qsTr("生长记录")
            }
            TandriGroup {
                width: parent.width
                tint: "#fbeaec"
                TandriRow {
                    width: parent.width
                    title: qsTr("今天")
                    subtitle: qsTr("把小日常，岚栖收藏。")
                    tappable: true
                    focus: true
                }
            }
            Item { width: 1; height: 24 }
            TandriGroup {
                width: parent.width
                radius: 14
                dividerIndent: 16
                TandriListTile {
                    width: parent.width
                    title: qsTr("今天")
                    leading: TandriIcon { name: "edit" }
                    tappable: true
                }
                TandriListTile {
                    width: parent.width
                    title: qsTr("生长记录")
                    subtitle: qsTr("把小日常，岚栖收藏。")
                    leading: TandriIcon { name: "share" }
                    trailing: TandriIcon { name: "check"; color: Theme.palette.primary }
                    tappable: true
                }
            }
        }
    }
}
