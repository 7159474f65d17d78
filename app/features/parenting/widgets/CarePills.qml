import QtQuick
import QtQuick.Layouts
import Tandri

// A labelled choice in the colours of the record.
Column {
    id: root

    Layout.fillWidth: true

    required property ParentingRecordEditorState screen
    property alias label: label.text
    property alias options: pills.options
    property alias selected: pills.selected
    property alias allowDeselect: pills.allowDeselect

    signal chosen(var value)

    TandriFieldLabel { id: label }
    PillChoices {
        id: pills
        width: parent.width
        bottomPadding: 0
        enabled: !root.screen.saving
        accent: root.screen.foreground
        selectedFill: root.screen.tint
        onChosen: value => root.chosen(value)
    }
}
