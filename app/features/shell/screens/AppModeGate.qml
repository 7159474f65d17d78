import QtQuick
import Tandri

Item {
    id: root

    required property AppModeGateState screen

    ScreenView {
        anchors.fill: parent
        screen: root.screen.inner
        ownMessages: false
        focus: true
    }
    TandriSpinner {
        anchors.centerIn: parent
        visible: root.screen.loading
    }
    TandriTextButton {
        anchors.centerIn: parent
        visible: root.screen.failed
        text: qsTr("模式设置未能读取，重试")
        onClicked: root.screen.retry()
    }
}
