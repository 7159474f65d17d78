import QtQuick
import QtQuick.Layouts
import Tandri

// How far the photos or the video are that are being added to an entry.
Rectangle {
    id: root

    required property JournalEditorScreenState screen

    implicitHeight: visible ? row.height + 12 : 0
    visible: screen.importing
    color: Theme.palette.background

    TandriDivider { width: parent.width }
    RowLayout {
        id: row
        y: 8
        width: Math.min(600, root.width - 40)
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 12

        LiveText {
            text: root.screen.importing
            size: 13
        }
        TandriProgress {
            Layout.fillWidth: true
            value: root.screen.imported
            semanticLabel: root.screen.importing
        }
        TandriTextButton {
            text: qsTr("停止添加")
            onClicked: root.screen.stopImport()
        }
    }
}
