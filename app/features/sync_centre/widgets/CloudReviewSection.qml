pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The entries that wait for the user: changed in two places, or refused by the service.
Column {
    id: root

    required property CloudSyncScreenState screen

    function takeFocus() { list.nextItemInFocusChain().forceActiveFocus(Window.activeFocusItem?.focusReason ?? Qt.OtherFocusReason) }

    visible: screen.entriesToCheck.count > 0
    Layout.fillWidth: true

    TandriSectionHeader {
        width: parent.width
        title: qsTr("需要核对")
    }
    TandriGroup {
        width: parent.width

        LazyColumn {
            id: list
            width: parent.width
            model: root.screen.entriesToCheck

            delegate: LazyRow { // { id, title, details }
                leading: TandriIconTile { icon: "info" }
                title: row.title
                titleMaxLines: 2
                subtitle: row.details
                tappable: true
                onTap: root.screen.openEntry(row.id)
            }
        }
    }
}
