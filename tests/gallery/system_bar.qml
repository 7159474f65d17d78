import QtQuick
import Tandri

// A window with a system bar at its right side, folded like a laptop.
TandriFoldFrame {
    id: root

    implicitHeight: 780

    Binding {
        target: TandriDisplayScope
        property: "windowSize"
        value: Qt.size(root.width, root.height)
    }
    Binding {
        target: TandriDisplayScope
        property: "report"
        value: ({
            size: Qt.size(root.width, root.height),
            edge: TandriDisplayScope.Right,
            features: [{ type: "fold", bounds: Qt.rect(0, 480, root.width, 0) }]
        })
    }
    Component.onCompleted: TandriDisplayScope.padding = { left: 0, top: 24, right: 72, bottom: 0 }

    AdaptiveScaffold {
        anchors.fill: parent
        destinations: [
            { label: qsTr("今天"), icon: "wb_sunny" }, { label: qsTr("记录"), icon: "list_alt" },
            { label: qsTr("回忆"), icon: "menu_book" }, { label: qsTr("圈子"), icon: "forum" },
            { label: qsTr("我的"), icon: "person" }
        ]
        TandriPage {
            anchors.fill: parent
            title: qsTr("今天")
        }
    }
    TandriWindowTabletop {
        tabletop: Component {
            TandriText { text: qsTr("记录") }
        }
    }
}
