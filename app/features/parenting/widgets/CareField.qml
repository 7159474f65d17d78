import QtQuick
import Tandri

// One text of an editor, by its name there. When it is refused, it comes into view with the cursor.
TandriTextFormField {
    id: root

    required property CareEditorState screen
    required property string name

    text: root.screen[name]
    error: root.screen.errors[name] ?? ""
    enabled: !root.screen.saving
    maxLength: 100
    enterKey: oneLine ? Qt.EnterKeyNext : Qt.EnterKeyReturn
    onChanged: text => screen[name] = text

    Connections {
        target: root.screen
        function onRefused(text: string) {
            if (text === root.name)
                root.forceActiveFocus(Qt.OtherFocusReason)
        }
    }
}
