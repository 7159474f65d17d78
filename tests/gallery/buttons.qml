pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

Rectangle {
    id: page

    readonly property var variants: [ButtonVariant.Primary, ButtonVariant.Outline, ButtonVariant.Ghost,
        ButtonVariant.Secondary, ButtonVariant.Destructive, ButtonVariant.Link]

    implicitHeight: column.height + 48
    color: Theme.palette.background

    ColumnLayout {
        id: column
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 16

        Flow {
            Layout.fillWidth: true
            spacing: 12
            Repeater {
                model: page.variants
                TandriButton {
                    required property int modelData
                    variant: modelData
                    text: qsTr("保存")
                }
            }
            Repeater {
                model: page.variants
                TandriButton {
                    required property int modelData
                    variant: modelData
                    enabled: false
                    icon.name: "check"
                    text: qsTr("保存")
                }
            }
        }
        TandriFilledButton {
            expands: true
            icon.name: "favorite"
            text: qsTr("开始记录")
        }
        TandriOutlinedButton {
            icon.name: "refresh"
            text: qsTr("开始记录") + " Choose the moment that suits you and start a new record of the day, whenever it suits you"
        }
        RowLayout {
            Layout.fillWidth: true
            spacing: 12
            TandriTextButton {
                text: qsTr("取消")
            }
            Item {
                Layout.fillWidth: true
            }
            TandriOutlinedButton {
                text: "Ask me again tomorrow"
            }
            TandriFilledButton {
                id: focused
                focus: true
                text: "Save and continue"
                Component.onCompleted: forceActiveFocus(Qt.TabFocusReason)
            }
        }
        Flow {
            Layout.fillWidth: true
            spacing: 8
            TandriIconButton { icon.name: "add"; tooltip: qsTr("添加") }
            TandriIconButton { icon.name: "tune"; emphasised: true }
            TandriIconButton { icon.name: "search"; toggled: true }
            TandriIconButton { icon.name: "search"; toggled: false }
            TandriIconButton { icon.name: "check"; busy: true }
            TandriFilledButton { text: qsTr("保存"); busy: true }
            TandriIconButton { icon.name: "delete"; enabled: false }
            TandriIconButton { icon.name: "play_circle"; iconSize: 32; emphasised: true }
            TandriInputIconButton { icon.name: "visibility"; tooltip: "" }
            TandriFloatingButton { icon.name: "add"; tooltip: qsTr("添加") }
            TandriSpinner {}
            TandriSpinner { radius: 16; color: Theme.palette.secondary }
        }
        TandriSurface {
            Layout.maximumWidth: 304
            Layout.fillWidth: true
            implicitHeight: 104
            radius: 24
            Column {
                width: parent.width
                TandriTextButton {
                    width: parent.width
                    dialogAction: true
                    radius: 24
                    joined: Qt.BottomEdge
                    icon.name: "edit"
                    text: qsTr("取消")
                }
                TandriFilledButton {
                    width: parent.width
                    dialogAction: true
                    radius: 24
                    joined: Qt.TopEdge
                    enabled: false
                    icon.name: "edit"
                    text: qsTr("保存")
                }
            }
        }
    }
}
