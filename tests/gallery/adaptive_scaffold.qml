import QtQuick
import Tandri

AdaptiveScaffold {
    id: root

    implicitHeight: 780
    destinations: [
        { label: qsTr("今天"), icon: "wb_sunny" }, { label: qsTr("记录"), icon: "edit_note" },
        { label: qsTr("回忆"), icon: "menu_book" }, { label: qsTr("圈子"), icon: "forum" },
        { label: qsTr("我的"), icon: "person" }
    ]
    selectedIndex: 2

    TandriPage {
        anchors.fill: parent
        title: qsTr("回忆")
        TandriText { text: root.width + " × " + root.height }
    }
}
