import Tandri

CareSection {
    id: root

    required property ParentingRecordEditorState screen

    title: qsTr("详情")

    CarePills {
        screen: root.screen
        label: qsTr("喂养方式")
        options: root.screen.types
        selected: root.screen.type
        onChosen: value => root.screen.type = value
    }
    CareHint {
        visible: root.screen.isWater
        text: qsTr("6 个月前通常不需要额外喂水，除非儿科医生另有建议。此处只记录，不设置饮水目标。")
    }
    CareNumberField {
        screen: root.screen
        name: "number"
        visible: root.screen.hasAmount
        label: root.screen.isWater ? qsTr("水量 ml（可选）") : qsTr("奶量 ml（可选）")
    }
    CareNumberField {
        screen: root.screen
        name: "minutes"
        label: qsTr("时长 分钟（可选）")
    }
}
