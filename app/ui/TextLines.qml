import QtQuick
import QtQuick.Templates as T
import Tandri

// The text of a TandriTextField of several lines; it scrolls where the field may not grow any more.
Flickable {
    id: root

    required property var field // the TandriTextField
    readonly property alias input: area
    readonly property real line: area.contentHeight / Math.max(1, area.lineCount)

    implicitHeight: Math.ceil(line * Math.max(field.minLines, field.maxLines > 0 ? Math.min(area.lineCount, field.maxLines) : area.lineCount))
    clip: true
    boundsBehavior: Flickable.StopAtBounds

    T.TextArea.flickable: T.TextArea {
        id: area
        focus: true
        wrapMode: TextEdit.Wrap
        textFormat: TextEdit.PlainText
        color: Theme.palette.text
        selectionColor: Qt.alpha(Theme.palette.primary, 0.3)
        selectedTextColor: color
        font.family: Theme.fontFamily
        font.pointSize: Theme.points(root.field.size * Theme.textFactor)
        font.weight: root.field.weight + 10
        inputMethodHints: root.field.inputMethodHints | Qt.ImhMultiLine
        EnterKey.type: root.field.enterKey
        Accessible.name: root.field.label || root.field.hint
        Accessible.description: root.field.error
    }
}
