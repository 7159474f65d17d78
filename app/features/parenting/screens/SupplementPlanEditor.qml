import Tandri

TandriPage {
    required property SupplementPlanEditorState screen

    title: qsTr("补充与用药计划")
}
