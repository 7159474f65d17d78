pragma ComponentBehavior: Bound
import QtQuick
import Tandri

TandriSheet {
    id: root

    required property JournalVersionsSheetState screen

    hasHandle: true
    scrolls: false
    Accessible.name: qsTr("修订历史")

    TandriScrollView {
        implicitHeight: 0.65 * root.Window.height

        Column {
            width: parent?.width ?? 0
            bottomPadding: 12

            TandriRow {
                title: qsTr("修订历史")
                subtitle: qsTr("选择历史版本查看；恢复后仍需确认保存。")
                Accessible.role: Accessible.Heading
            }
            TandriFootnote {
                width: parent.width
                visible: root.screen.unreadable > 0
                text: qsTr("有些版本无法读取，它们仍保存在本机。")
            }
            LazyColumn {
                width: parent.width
                model: root.screen.versions

                delegate: TandriRow {
                    required property var row

                    title: AppText.fill(qsTr("版本 {0} · {1}"), [row.version, row.date])
                    subtitle: row.text
                    subtitleMaxLines: 3
                    tappable: true
                    onTap: root.screen.close(row.place)
                }
            }
        }
    }
}
