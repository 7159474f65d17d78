pragma ComponentBehavior: Bound
import QtQuick
import Tandri

TandriSimpleDialog {
    id: root

    required property ChoiceDialogState screen

    title: screen.title

    Repeater {
        model: root.screen.answers.length
        TandriSimpleDialogOption {
            required property int index
            icon.name: root.screen.icon
            text: root.screen.answers[index].text
            onClicked: root.screen.choose(index)
        }
    }
}
