pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// What the chosen tool of the photo editor can be told.
TandriScrollView {
    id: root

    required property JournalPhotoEditorScreenState screen

    readonly property int shown: screen.comparing ? -1 : screen.tool

    onShownChanged: (contentItem as Flickable).contentY = 0

    Flickable {
        contentHeight: column.height + 24
        clip: true

        ColumnLayout {
            id: column
            x: 20
            y: 8
            width: root.width - 40
            spacing: 4

            RowLayout {
                Layout.fillWidth: true
                Layout.minimumHeight: 44
                spacing: 4

                TandriText {
                    Layout.fillWidth: true
                    text: root.screen.heading
                    size: 15
                    weight: 600
                    Accessible.role: Accessible.Heading
                }
                TandriPopupMenuButton {
                    visible: root.shown === JournalPhotoEditorScreenState.Crop
                    icon: "aspect_ratio"
                    tooltip: qsTr("裁剪比例")
                    options: [
                        { value: 0, label: qsTr("完整画面") },
                        { value: 1, label: "1:1" },
                        { value: 3 / 4, label: "3:4" },
                        { value: 4 / 3, label: "4:3" },
                        { value: 9 / 16, label: "9:16" }
                    ]
                    onChosen: value => root.screen.cropTo(value)
                }
                TandriIconButton {
                    visible: root.shown === JournalPhotoEditorScreenState.Mask
                    enabled: root.screen.maskCount < root.screen.mostMasks
                    icon.name: "add"
                    tooltip: qsTr("添加遮挡")
                    onClicked: root.screen.addMask()
                    onDoubleClicked: {} // a second one would lie under the first
                }
                TandriIconButton {
                    visible: root.shown === JournalPhotoEditorScreenState.Mask
                    enabled: root.screen.maskCount > 0
                    icon.name: "delete"
                    tooltip: qsTr("移除选中遮挡")
                    onClicked: root.screen.removeMask()
                    onDoubleClicked: {} // removes one
                }
            }
            TandriSelect {
                Layout.fillWidth: true
                Layout.bottomMargin: 8
                visible: root.shown === JournalPhotoEditorScreenState.Mask && root.screen.maskCount > 0
                label: qsTr("选中区域")
                options: Array.from({ length: root.screen.maskCount }, (_, i) => ({ value: i, label: AppText.fill(qsTr("遮挡 {0}"), [i + 1]) }))
                value: root.screen.mask
                onChanged: value => root.screen.mask = value
            }
            Repeater {
                model: root.screen.levers

                PhotoEditorLever {
                    Layout.fillWidth: true
                    onChanged: (index, value) => root.screen.pull(index, value)
                    onChangeEnd: root.screen.letGo()
                }
            }
            LiveText {
                Layout.fillWidth: true
                Layout.topMargin: 8
                visible: text
                text: root.screen.message
                size: 13
                color: Theme.palette.alert
            }
        }
    }
}
