pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property JournalPhotoEditorScreenState screen

    readonly property bool usable: screen.loaded && !screen.busy

    component Tool: TandriIconButton {
        property int tool

        toggled: !root.screen.comparing && root.screen.tool === tool
        onClicked: root.screen.tool = tool
    }

    title: qsTr("照片", "one")
    maxWidth: width
    sidePadding: 0
    topPadding: 0
    bottomPadding: 0
    actions: [
        TandriIconButton {
            enabled: root.usable
            icon.name: "compare"
            tooltip: qsTr("对照编辑前")
            toggled: root.screen.comparing
            onClicked: root.screen.comparing = !root.screen.comparing
        },
        TandriPopupMenuButton {
            enabled: root.usable
            tooltip: qsTr("照片选项")
            options: {
                const reset = { value: "reset", label: qsTr("重置本次修改") }
                return root.screen.canRestore ? [reset, { value: "restore", label: qsTr("恢复最初副本") }] : [reset]
            }
            onChosen: value => value === "reset" ? root.screen.reset() : root.screen.restore()
        },
        TandriIconButton {
            enabled: root.usable && root.screen.edited
            busy: root.screen.busy
            icon.name: "check"
            tooltip: qsTr("保存照片副本")
            onClicked: root.screen.save()
        }
    ]
    bottomBar: Rectangle {
        implicitHeight: 56
        visible: root.screen.loaded
        enabled: root.usable
        color: Theme.palette.card

        Row {
            anchors.centerIn: parent
            width: Math.min(parent.width - 24, 480)
            spacing: (width - 6 * children[0].width) / 5

            Tool { tool: JournalPhotoEditorScreenState.Crop; icon.name: "crop"; tooltip: qsTr("裁剪") }
            TandriIconButton {
                icon.name: "rotate_90_degrees_cw"
                tooltip: qsTr("顺时针旋转")
                onClicked: root.screen.turn()
            }
            Tool { tool: JournalPhotoEditorScreenState.Adjust; icon.name: "tune"; tooltip: qsTr("调色") }
            Tool { tool: JournalPhotoEditorScreenState.Mask; icon.name: "privacy_tip"; tooltip: qsTr("遮挡") }
            TandriIconButton {
                enabled: root.screen.canUndo
                icon.name: "undo"
                tooltip: qsTr("撤销")
                onClicked: root.screen.undo()
            }
            TandriIconButton {
                enabled: root.screen.canRedo
                icon.name: "redo"
                tooltip: qsTr("重做")
                onClicked: root.screen.redo()
            }
        }
    }

    UnsavedChangesGuard { // when the window closes
        dirty: root.screen.edited
        busy: root.screen.busy
    }
    BackHandler { onBackRequested: root.screen.leave() }
    Shortcut {
        sequences: ["Ctrl+Z"]
        enabled: root.usable && root.route.top
        onActivated: root.screen.undo()
    }
    Shortcut {
        sequences: ["Ctrl+Shift+Z", "Ctrl+Y"]
        enabled: root.usable && root.route.top
        onActivated: root.screen.redo()
    }

    TandriLoading { visible: !root.screen.loaded && !root.screen.message }
    TandriLoadError {
        visible: !root.screen.loaded && root.screen.message
        message: root.screen.message
        retryLabel: qsTr("重试读取照片")
        onRetry: root.screen.load()
    }
    Item {
        id: body

        readonly property bool wide: width >= 700

        Layout.fillWidth: true
        Layout.fillHeight: true
        visible: root.screen.loaded
        enabled: root.usable

        PhotoEditorCanvas {
            x: 12
            y: 12
            width: parent.width - 24 - (body.wide ? panel.width : 0)
            height: parent.height - 24 - (body.wide ? 0 : panel.height)
            screen: root.screen
        }
        PhotoEditorPanel {
            id: panel
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            width: body.wide ? 300 : parent.width
            height: body.wide ? parent.height : Math.min(0.44 * parent.height, 300)
            screen: root.screen
        }
    }
}
