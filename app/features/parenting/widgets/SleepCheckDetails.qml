pragma ComponentBehavior: Bound
import QtQuick
import Tandri

TandriFormSection {
    id: root

    required property ParentingRecordEditorState screen

    title: qsTr("睡眠环境")
    card: false
    dividerIndent: 16

    Repeater {
        model: root.screen.safety.length

        TandriCheckboxListTile {
            required property int index

            width: parent?.width ?? implicitWidth
            enabled: !root.screen.saving
            controlAtEnd: true
            title: root.screen.safety[index].label
            value: root.screen.safety[index].value
            onChanged: value => root.screen.setSafety(index, value)
        }
    }
}
