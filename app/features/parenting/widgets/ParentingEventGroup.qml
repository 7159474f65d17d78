pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Records of the baby; a tap opens one in its editor.
ColumnLayout {
    id: root

    required property ParentingScreenState screen
    required property ListRows events // from ParentingScreenState::rowsOf
    property string emptyText // none shows nothing
    property bool toJournal: false // each can be written into the journal

    spacing: 0

    ParentingEmpty {
        visible: root.events.count === 0 && text
        text: root.emptyText
    }
    TandriGroup {
        visible: root.events.count > 0

        LazyColumn {
            width: parent.width
            model: root.events
            delegate: LazyRow { // { kind, id, icon, title, details }
                id: event

                leading: TandriIconTile { icon: event.row.icon }
                title: row.title
                subtitle: row.details
                tappable: true
                trailing: root.toJournal ? journal : null
                onTap: root.screen.openRecord(row.kind, row.id)

                TandriIconButton {
                    id: journal
                    visible: root.toJournal
                    icon.name: "edit_note"
                    tooltip: qsTr("写进回忆")
                    onClicked: root.screen.writeMilestoneToJournal(event.row.id)
                }
            }
        }
    }
}
