import QtQuick.Layouts
import Tandri

// Of care, play, milestones and intakes.
CareSection {
    id: root

    required property ParentingRecordEditorState screen

    title: qsTr("详情")

    CareHint {
        visible: root.screen.isIntake
        text: qsTr("按已确认的照护或医嘱方案填写实际服用情况。记录不代表需要服用，也不提供剂量建议。")
    }
    TandriSelect {
        Layout.fillWidth: true
        visible: root.screen.plans.length > 0
        enabled: !root.screen.saving
        label: qsTr("使用已有计划（可选）")
        options: root.screen.plans
        value: root.screen.plan
        onChanged: value => root.screen.plan = value
    }
    CareField {
        screen: root.screen
        name: "name"
        label: root.screen.isIntake ? qsTr("名称") : qsTr("项目名称")
    }
    CareNumberField {
        screen: root.screen
        name: "number"
        visible: root.screen.isIntake
        label: qsTr("实际剂量")
    }
    CareField {
        screen: root.screen
        name: "unit"
        visible: root.screen.isIntake
        label: qsTr("剂量单位")
    }
    CareNumberField {
        screen: root.screen
        name: "minutes"
        visible: root.screen.hasMinutes
        label: qsTr("时长 分钟（可选）")
    }
}
