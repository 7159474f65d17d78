import QtQuick
import QtQuick.Layouts
import Tandri

// Tells that something is being done with the account. It keeps its place, so that nothing moves.
Item {
    property alias running: bar.visible

    Layout.fillWidth: true
    implicitHeight: bar.implicitHeight

    TandriProgress {
        id: bar
        width: parent.width
        semanticLabel: qsTr("正在处理账户操作")
    }
}
