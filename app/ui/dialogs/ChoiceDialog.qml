pragma ComponentBehavior: Bound
import QtQuick
import Tandri

TandriSimpleDialog {
    id: root

    required property ChoiceDialogState screen

    title: screen.title

    Repeater {
        model: root.screen.texts
        TandriSimpleDialogOption {
            required property int index
            required property string modelData
            icon.name: root.screen.icon
            text: modelData
            onClicked: root.screen.choose(index)
        }
    }
}
