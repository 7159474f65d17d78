pragma ComponentBehavior: Bound
import QtQuick
import Tandri

CareSection {
    id: root

    required property ParentingRecordEditorState screen

    title: qsTr("详情")

    CarePills {
        screen: root.screen
        label: qsTr("类型")
        options: root.screen.types
        selected: root.screen.type
        onChosen: value => root.screen.type = value
    }
    Repeater {
        model: root.screen.stool.length

        CarePills {
            required property int index
            readonly property var choice: root.screen.stool[index] ?? { label: "", options: [], chosen: "" }

            screen: root.screen
            label: choice.label
            options: choice.options
            selected: choice.chosen
            allowDeselect: true
            onChosen: value => root.screen.chooseStool(index, value ?? "")
        }
    }
}
