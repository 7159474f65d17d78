import QtQuick
import Tandri

// A few words of the mother about her day.
TandriFormSection {
    id: root

    required property MotherCareScreenState screen
    readonly property bool composing: (field.input?.preeditText ?? "") !== ""

    title: qsTr("妈妈备注")

    PillChoices {
        width: parent.width
        options: root.screen.noteTypes
        selected: root.screen.noteType
        onChosen: value => root.screen.noteType = value
    }
    TandriTextField {
        id: field
        width: parent.width
        label: qsTr("记录一点今天的情况")
        hint: qsTr("例如 胃口不错、腰酸、睡了一小时、想吃清淡一点")
        minLines: 2
        maxLines: 4
        text: root.screen.note
        onChanged: text => root.screen.note = text
    }
    Item {
        width: parent.width
        implicitHeight: save.height + 26

        TandriFilledButton {
            id: save
            y: 14
            width: Math.min(implicitWidth, parent.width)
            anchors.right: parent.right
            icon.name: "check"
            text: qsTr("保存妈妈记录")
            onClicked: {
                root.screen.saveNote()
                field.takeText()
            }
            onDoubleClicked: {} // the second click would ask for a text
        }
    }
}
