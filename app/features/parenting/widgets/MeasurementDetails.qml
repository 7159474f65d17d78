import Tandri

CareSection {
    id: root

    required property ParentingRecordEditorState screen

    title: qsTr("详情")

    CarePills {
        screen: root.screen
        label: qsTr("测量项目")
        options: root.screen.types
        selected: root.screen.type
        onChosen: value => root.screen.type = value
    }
    CareNumberField {
        screen: root.screen
        name: "number"
        label: root.screen.types[root.screen.type].label
    }
    CareHint {
        visible: root.screen.isTemperature
        text: qsTr("可在备注写下测量部位与设备。测量记录不用于自动诊断；宝宝不适时请及时联系医生。")
    }
}
