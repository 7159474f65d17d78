pragma ComponentBehavior: Bound
import QtQuick
import Tandri

TandriDialog {
    id: root

    required property MessageDialogState screen

    title: screen.title
    text: screen.text
    actions: Repeater {
        model: root.screen.answers.length
        TandriButton {
            required property int index
            readonly property var answer: root.screen.answers[index]
            text: answer.text
            variant: answer.variant
            onClicked: root.screen.choose(index)
        }
    }
}
