import QtQuick
import QtQuick.Layouts
import Tandri

// The frame of a sheet that stores something with one tap. When the window is too low for all of it, the main
// button stays in sight, and so does the reason why the last tap stored nothing.
TandriSheet {
    id: root

    required property QuickSheetState sheet
    property string title
    property Item first // has the focus at the start
    default property alias items: column.data
    property alias action: place.item

    hasHandle: true
    scrolls: false
    Accessible.name: title
    // Who comes by keyboard sees what Enter does.
    Component.onCompleted: first?.forceActiveFocus(Window.activeFocusItem?.focusReason ?? Qt.OtherFocusReason)

    Item {
        implicitHeight: scroll.contentHeight + bar.height

        TandriScrollView {
            id: scroll
            width: parent.width
            height: parent.height - bar.height
            contentHeight: column.y + column.implicitHeight + 4
            corner: 28

            Item {
                ColumnLayout {
                    id: column
                    x: 14
                    y: 10
                    width: scroll.width - 28
                    spacing: 14

                    GridLayout {
                        columns: width >= 230 * Theme.textFactor ? 2 : 1
                        columnSpacing: 8
                        rowSpacing: 0

                        TandriText {
                            Layout.fillWidth: true
                            Layout.leftMargin: 4
                            text: root.title
                            textStyle: TextStyle.TitleMedium
                            Accessible.role: Accessible.Heading
                        }
                        TandriTextButton {
                            Layout.fillWidth: false
                            text: qsTr("更多选项")
                            icon.name: "tune"
                            iconSize: 18
                            onClicked: root.sheet.openEditor()
                        }
                    }
                }
            }
        }
        TandriDivider {
            width: parent.width
            anchors.top: bar.top
            visible: scroll.range > 0 && bar.bottomPadding
        }
        Column {
            id: bar
            x: 14
            width: parent.width - 28
            anchors.bottom: parent.bottom
            topPadding: 12
            bottomPadding: place.item || refusal.visible ? 14 : 0
            spacing: 10

            LiveText {
                id: refusal
                width: parent.width
                visible: text
                text: root.sheet.refusal
                size: 14
                color: Theme.palette.alert
            }
            Slot {
                id: place
                width: parent.width
                stretch: true
            }
        }
    }
}
