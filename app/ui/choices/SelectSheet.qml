import QtQuick
import QtQuick.Layouts
import Tandri

// A select's options as a sheet: closes with the index of the choice, or with none.
TandriSheet {
    id: root

    property alias title: title.text
    property alias options: list.options
    property alias selected: list.selected

    docked: true
    scrolls: false
    enableDrag: false
    Accessible.name: title.text
    Component.onCompleted: list.start()

    ColumnLayout {
        spacing: 16

        TandriText {
            id: title
            Layout.fillWidth: true
            Layout.margins: 20
            Layout.bottomMargin: 0
            size: 18
            weight: 600
            lineFactor: 1.4
            Accessible.role: Accessible.Heading
        }
        OptionList {
            id: list
            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.maximumHeight: 0.6 * root.height
            Layout.leftMargin: 20
            Layout.rightMargin: 20
            searchable: options.length >= 8
            marksSelected: true
            roomy: true
            onChosen: index => root.ScreenView.route.close(index)
        }
        TandriOutlinedButton {
            expands: true
            Layout.fillWidth: true
            Layout.margins: 20
            Layout.topMargin: 0
            Layout.bottomMargin: 12
            text: qsTr("取消")
            onClicked: root.ScreenView.route.close()
        }
    }
}
