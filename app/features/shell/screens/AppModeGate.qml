import QtQuick
import Tandri

Item {
    required property AppModeGateState screen
    TandriText {
        anchors.centerIn: parent
        text: qsTr("让记录，有个安心的家")
        size: 28
        weight: 700
    }
    TandriIcon { name: "favorite" }
}
