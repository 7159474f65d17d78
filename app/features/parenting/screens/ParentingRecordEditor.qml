import Tandri

TandriPage {
    required property ParentingRecordEditorState screen

    title: qsTr("记录")
}
