import QtQuick
import QtQuick.Layouts
import Tandri

// The folder that is open in one of our dialogs for files, and the places where one can begin.
ColumnLayout {
    id: root

    required property FolderBrowser browser
    property real listHeight: 276
    default property alias content: content.data // what lies in the folder

    Layout.fillWidth: true
    spacing: 0

    PillChoices {
        Layout.fillWidth: true
        options: root.browser.places
        selected: root.browser.folder
        onChosen: path => root.browser.open(path)
    }
    CrispRectangle {
        Layout.fillWidth: true
        implicitHeight: root.listHeight
        radius: 14
        color: "transparent"
        border.color: Theme.palette.borderStrong

        ColumnLayout {
            id: content
            anchors.fill: parent
            anchors.margins: 1
            spacing: 0

            TandriText {
                Layout.fillWidth: true
                Layout.margins: 12
                text: root.browser.folder
                textStyle: TextStyle.BodySmall
                maximumLineCount: 1
                elide: Text.ElideMiddle
            }
            TandriDivider { Layout.fillWidth: true }
        }
    }
}
