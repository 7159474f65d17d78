import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property JournalVersionDialogState screen

    title: AppText.fill(qsTr("版本 {0}"), [screen.version])
    actions: [
        TandriTextButton {
            text: qsTr("关闭", "a sheet")
            onClicked: root.screen.close(false)
        },
        TandriFilledButton {
            text: qsTr("恢复为草稿")
            onClicked: root.screen.close(true)
        }
    ]

    SelectableText {
        Layout.fillWidth: true
        text: root.screen.text
        Accessible.name: root.title
    }
}
