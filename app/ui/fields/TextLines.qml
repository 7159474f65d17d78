import QtQuick
import QtQuick.Templates as T
import Tandri

// The text of a TandriTextField of several lines; it scrolls where the field may not grow any more.
TandriScrollView {
    id: root

    required property var field // the TandriTextField
    readonly property alias input: area
    readonly property int lines: field.maxLines > 0 ? Math.min(area.lineCount, field.maxLines) : area.lineCount

    focus: true
    implicitHeight: Math.ceil(Math.max(field.minLines, lines) * area.contentHeight / Math.max(1, area.lineCount))
    // A text that is seen whole leaves the finger and the touchpad to the page.
    wheelEnabled: range > 0
    Component.onCompleted: {
        const flickable = contentItem as Flickable
        flickable.flickableDirection = Flickable.AutoFlickIfNeeded
        // Where a clip is scrolled out of the page, the software renderer forgets both as soon as the cursor blinks:
        // the text would stand over the page's title.
        flickable.clip = Qt.binding(() => range > 0)
    }

    T.TextArea {
        id: area
        rightPadding: 8 // the scroll bar stands beside the text; Qt itself sets the width
        onContentHeightChanged: implicitHeight = contentHeight // else Qt 6.8 does not scroll it
        focus: true
        wrapMode: TextEdit.Wrap
        textFormat: TextEdit.PlainText
        color: Theme.palette.text
        selectionColor: Qt.alpha(Theme.palette.primary, 0.3)
        selectedTextColor: color
        font.family: Theme.fontFamily
        font.hintingPreference: Font.PreferNoHinting // hinting makes some sizes bold
        font.pointSize: Theme.points(root.field.size * Theme.textFactor)
        font.weight: root.field.weight + 10
        inputMethodHints: root.field.inputMethodHints | Qt.ImhMultiLine
        EnterKey.type: root.field.enterKey
        Accessible.name: root.field.label || root.field.hint
        Accessible.description: root.field.error || root.field.note
    }
}
