pragma ComponentBehavior: Bound
import QtQuick
import Tandri

TandriSimpleDialog {
    id: root

    required property FamilyRoleDialogState screen

    title: screen.title

    Repeater {
        model: root.screen.roles
        TandriSimpleDialogOption {
            required property var modelData // { value, label, details, icon }
            icon.name: modelData.icon
            text: modelData.label
            subtitle: modelData.details
            onClicked: root.screen.close(modelData.value)
        }
    }
}
