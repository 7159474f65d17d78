pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CloudWorkspaceScreenState screen

    title: qsTr("回忆")
    bottomPadding: 100 // the button covers no entry
    loads: root.screen
    loadError: qsTr("暂时无法读取同步状态")
    floatingButton: TandriFloatingButton {
        icon.name: "add"
        tooltip: qsTr("写成长记录")
        onClicked: root.screen.write()
    }

    TandriGroup {
        Layout.bottomMargin: 16

        LocalJournalRow {}
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 24
        visible: root.screen.entries.count === 0
        text: qsTr("云端还没有成长记录")
        color: Theme.palette.textMuted
        horizontalAlignment: Text.AlignHCenter
    }
    TandriGroup {
        visible: root.screen.entries.count > 0

        LazyColumn {
            width: parent.width
            model: root.screen.entries

            delegate: LazyRow { // { id, draft, title, details }
                leading: TandriIconTile { icon: row.draft ? "edit_note" : "menu_book" }
                title: row.title
                titleMaxLines: 2
                subtitle: row.details
                tappable: true
                onTap: root.screen.open(row.id, row.draft)
            }
        }
    }
}
