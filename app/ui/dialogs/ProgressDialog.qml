import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property ProgressDialogState screen

    title: screen.title
    opacity: lasting.running ? 0 : 1 // what is done at once needs no dialog
    actions: TandriTextButton {
        text: qsTr("取消")
        onClicked: root.screen.close()
    }
    Keys.onEscapePressed: screen.close()

    TandriProgress {
        Layout.fillWidth: true
        value: root.screen.part
        semanticLabel: root.title

        Timer {
            id: lasting
            interval: 1.5 * Theme.duration
            running: true
        }
    }
}
