import QtQuick
import QtQuick.Layouts
import Tandri

// The bar at the bottom of an editor: its one button and, above it, what went wrong.
Rectangle {
    id: root

    property alias label: button.text
    property alias canSave: button.enabled
    property string icon: "check"
    property alias message: message.text
    property alias extra: extra.item // shown with the message

    signal save()

    implicitWidth: 640
    implicitHeight: column.implicitHeight + 22
    color: Qt.alpha(Theme.palette.background, 0.995) // under what is opaque the software renderer forgets to clean up
    Behavior on color { ColorAnimation { duration: Theme.duration } }

    TandriDivider { width: parent.width }

    ColumnLayout {
        id: column
        y: 10
        width: Math.min(600, root.width - 40)
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 8

        TandriScrollView {
            id: note
            Layout.fillWidth: true
            Layout.rightMargin: -12 // the scroll bar stands beside the text
            Layout.maximumHeight: Math.min(240, 0.4 * Math.max(0, root.Window.height - 56))
            visible: message.text

            Column {
                width: note.availableWidth - 12

                LiveText {
                    id: message
                    width: parent.width
                    size: 13
                    color: Theme.palette.alert
                }
                Slot {
                    id: extra
                    width: parent.width
                    stretch: true
                }
            }
        }
        TandriFilledButton {
            id: button
            Layout.fillWidth: true
            expands: true
            icon.name: root.icon
            onClicked: root.save()
            onDoubleClicked: {} // after the first click it may ask for something else
        }
    }
}
