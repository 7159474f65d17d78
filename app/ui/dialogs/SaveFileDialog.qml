import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property SaveFileDialogState screen

    title: qsTr("保存文件") + (screen.part ? " · " + screen.part : "")
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            enabled: !root.screen.saving
            onClicked: root.screen.close()
        },
        TandriFilledButton {
            text: root.screen.saving ? qsTr("正在保存") : qsTr("保存")
            enabled: root.screen.name.trim() !== ""
            onClicked: root.screen.save()
        }
    ]

    UnsavedChangesGuard { busy: root.screen.saving }

    TandriTextField {
        Layout.fillWidth: true
        focus: true
        label: qsTr("文件名")
        text: root.screen.name
        suffix: root.screen.ending
        error: root.screen.error
        onChanged: text => root.screen.name = text
    }
    FolderView {
        Layout.topMargin: 16
        browser: root.screen.browser

        OptionList {
            Layout.fillWidth: true
            Layout.fillHeight: true
            options: root.screen.browser.folders
            onChosen: index => {
                root.screen.browser.open(options[index].value)
                Qt.callLater(start) // once the rows are those of the new folder
            }
        }
    }
}
