import QtQuick
import Tandri

// The page around an editor of the baby's records.
TandriPage {
    id: root

    required property CareEditorState editor
    property string removeText
    property string saveText

    maxWidth: 640
    actions: TandriIconButton {
        visible: root.editor.editing
        enabled: !root.editor.saving
        icon.name: "delete"
        tooltip: root.removeText
        onClicked: root.editor.remove()
    }
    bottomBar: TandriSaveBar {
        enabled: !root.editor.saving
        label: root.editor.saving ? qsTr("保存中") : root.saveText
        message: root.editor.message
        onSave: root.editor.save()
    }

    UnsavedChangesGuard {
        readonly property bool open: !(root.route?.closing ?? false) // else all is stored

        dirty: open && root.editor.dirty
        busy: open && root.editor.saving
    }
}
