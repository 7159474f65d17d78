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
    PillChoices {
        Layout.fillWidth: true
        Layout.topMargin: 16
        options: root.screen.places
        selected: root.screen.folder
        onChosen: path => root.screen.open(path)
    }
    CrispRectangle { // the folder that is open
        Layout.fillWidth: true
        implicitHeight: 276
        radius: 14
        color: "transparent"
        border.color: Theme.palette.borderStrong

        ColumnLayout {
            anchors.fill: parent
            anchors.margins: 1
            spacing: 0

            TandriText {
                Layout.fillWidth: true
                Layout.margins: 12
                text: root.screen.folder
                textStyle: TextStyle.BodySmall
                maximumLineCount: 1
                elide: Text.ElideMiddle
            }
            TandriDivider { Layout.fillWidth: true }
            OptionList {
                Layout.fillWidth: true
                Layout.fillHeight: true
                options: root.screen.folders
                onChosen: index => {
                    root.screen.open(options[index].value)
                    Qt.callLater(start) // once the rows are those of the new folder
                }
            }
        }
    }
}
