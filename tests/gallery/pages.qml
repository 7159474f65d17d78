import QtQuick
import QtQuick.Layouts
import Tandri

Rectangle {
    id: root

    readonly property var destinations: [
        { label: qsTr("今天"), icon: "wb_sunny" }, { label: qsTr("记录"), icon: "edit_note" },
        { label: qsTr("回忆"), icon: "menu_book" }, { label: qsTr("圈子"), icon: "forum" },
        { label: qsTr("我的"), icon: "person" }
    ]

    implicitHeight: 1100
    color: Theme.palette.sidebar

    TandriPage {
        id: first
        width: parent.width
        height: 500
        title: qsTr("记录")
        hasBack: true
        actions: [
            TapArea { width: 44; height: 44; TandriIcon { anchors.centerIn: parent; name: "refresh" } },
            TapArea { width: 44; height: 44; TandriIcon { anchors.centerIn: parent; name: "delete" } }
        ]
        spacing: 12
        Repeater {
            model: 12
            TandriSurface {
                required property int index
                Layout.fillWidth: true
                implicitHeight: 80
                raised: true
                TandriText { anchors.centerIn: parent; text: parent.index }
            }
        }
        bottomBar: TandriNavigationBar { destinations: root.destinations; selectedIndex: 1 }
    }
    TandriPage {
        width: parent.width
        height: 120
        y: 510
        title: "A very long title that has to be cut because nobody could read it"
        hasBack: true
        TandriText { Layout.alignment: Qt.AlignHCenter; Layout.fillHeight: true; text: "centred"; verticalAlignment: Text.AlignVCenter }
    }
    Row {
        y: 640
        height: 440
        spacing: 20
        TandriNavigationRail { destinations: root.destinations; labelled: false; selectedIndex: 2 }
        TandriNavigationRail { destinations: root.destinations }
        TandriNavigationRail { destinations: root.destinations; extended: true; selectedIndex: 4 }
    }
}
