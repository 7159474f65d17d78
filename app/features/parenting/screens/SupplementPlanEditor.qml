import QtQuick
import QtQuick.Layouts
import Tandri

CareEditorPage {
    id: root

    required property SupplementPlanEditorState screen
    readonly property color tint: Theme.palette.tertiarySoft
    readonly property color foreground: Theme.palette.tertiary

    editor: screen
    title: qsTr("补充与用药计划")
    removeText: qsTr("删除计划")
    saveText: qsTr("保存计划")

    TandriEditorHeader {
        Layout.fillWidth: true
        icon: "medication"
        title: qsTr("补充与用药计划")
        subtitle: qsTr("仅记录已确认的安排，不预设补充剂或剂量。AD、D3 等产品可能含相同成分，合用前请向医生或药师核对。")
        tint: root.tint
        foreground: root.foreground
    }

    CareSection {
        title: qsTr("计划")

        CareField {
            screen: root.screen
            name: "name"
            label: qsTr("名称")
            maxLength: 80
        }
        RowLayout {
            width: parent.width
            spacing: 12

            CareField {
                Layout.alignment: Qt.AlignTop
                Layout.preferredWidth: 1
                screen: root.screen
                name: "number"
                label: qsTr("每次剂量")
                maxLength: 80
                inputMethodHints: Qt.ImhFormattedNumbersOnly
            }
            CareField {
                Layout.alignment: Qt.AlignTop
                Layout.preferredWidth: 1
                screen: root.screen
                name: "unit"
                label: qsTr("剂量单位")
                maxLength: 80
            }
        }
        CareField {
            screen: root.screen
            name: "note"
            label: qsTr("医嘱或照护备注（可选）")
            maxLength: 500
            counted: true
            minLines: 3
            maxLines: 3
        }
    }

    TandriFormSection {
        title: qsTr("提醒")
        card: false

        TandriSwitchListTile {
            width: parent.width
            enabled: PlatformCapabilities.scheduledReminders && !root.screen.saving
            leading: TandriIconTile {
                icon: "notifications"
                tint: root.tint
                foreground: root.foreground
            }
            title: qsTr("每日提醒")
            subtitle: PlatformCapabilities.scheduledReminders ? "" : PlatformCapabilities.reminderUnavailable
            value: root.screen.reminder
            onChanged: value => root.screen.reminder = value
        }
        CareTimeRow {
            visible: root.screen.reminder
            enabled: !root.screen.saving
            icon: "alarm"
            title: qsTr("提醒时间")
            time: root.screen.time
            tint: root.tint
            foreground: root.foreground
            onTap: root.screen.pickTime()
        }
    }
}
