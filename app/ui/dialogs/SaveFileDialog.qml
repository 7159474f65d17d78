import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property SaveFileDialogState screen

    readonly property bool saving: screen.saving // changes once, however often the state does

    title: qsTr("保存文件") + (screen.part ? " · " + screen.part : "")
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            onClicked: root.screen.cancel()
        },
        TandriFilledButton {
            text: root.saving ? qsTr("正在保存") : qsTr("保存")
            enabled: root.screen.name.trim() !== ""
            onClicked: root.screen.save()
        }
    ]

    UnsavedChangesGuard {
        busy: root.saving
        failed: root.screen.error !== ""
    }
    Keys.onEscapePressed: event => {
        event.accepted = saving
        if (event.accepted) screen.cancel()
    }

    TandriTextField {
        Layout.fillWidth: true
        focus: true
        label: qsTr("文件名")
        text: root.screen.name
        suffix: root.screen.ending
        error: root.screen.error
        onChanged: text => root.screen.name = text
    }
    TandriProgress {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: root.saving && !soon.running // a small file is there at once
        value: root.screen.copied
        semanticLabel: qsTr("正在保存")

        Timer {
            id: soon
            interval: 1.5 * Theme.duration
            running: root.saving
        }
    }
    FolderView {
        Layout.topMargin: 16
        browser: root.screen.browser

        OptionList {
            Layout.fillWidth: true
            Layout.fillHeight: true
            options: root.screen.browser.folders
            onChosen: index => {
                const reason = Window.activeFocusItem.focusReason // after a click the name is typed, see WrittenText
                root.screen.browser.open(options[index].value)
                Qt.callLater(start, reason) // once the rows are those of the new folder
            }
        }
    }
}
