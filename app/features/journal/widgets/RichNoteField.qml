import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tandri

// A text of a journal while it is written: its marks stay in sight, in small grey letters. It is as high as its
// text, and the page scrolls. As in every field the text is the user's once somebody types, until takeText().
FocusScope {
    id: root

    Layout.fillWidth: true

    property string text
    property string hint
    property int minLines: 1

    property alias maxLength: typing.maxLength // in code points; 0: no limit
    readonly property alias length: typing.length
    property alias cursorPosition: area.cursorPosition
    readonly property bool isBlank: !area.preeditText && area.length === 0

    signal changed(string text)
    signal undoing(event: var) // whoever accepts it has undone something newer than what was typed

    // What the buttons around the text do. The text has the focus afterwards.
    function apply(command: int) {
        forceActiveFocus(Qt.OtherFocusReason)
        typing.apply(command)
    }
    function insertOwnLine(line: string) {
        forceActiveFocus(Qt.OtherFocusReason)
        typing.insertOwnLine(line)
    }
    function replaceAll(text: string) {
        forceActiveFocus(Qt.OtherFocusReason)
        typing.replaceAll(text)
    }
    function takeText() { typing.takeModel() }
    function deselect() { area.deselect() }
    function dropEmptyMarks() { typing.dropEmptyMarks() }

    implicitWidth: 280
    implicitHeight: Math.max(minLines * typing.lineHeight, area.contentHeight, isBlank ? hint.implicitHeight : 0)

    RichNoteTextEditingController {
        id: typing
        model: root.text
        countsCodePoints: true
        lineHeight: Math.round(28 * Theme.textFactor)
        leavesOnEscape: (root.ScreenView.route?.kind ?? Route.Page) === Route.Page
        onChanged: text => root.changed(text)
        onLeft: root.focus = false
        onMenuRequested: at => menu.openMenu(at.x, at.y)
    }
    TandriText {
        id: hint
        width: parent.width
        visible: root.isBlank
        text: root.hint
        size: 16
        lineFactor: 1.75
        color: Theme.palette.textMuted
        Accessible.ignored: true
    }
    BesideText { // nobody sees where the text begins and ends: one clicks and pulls from a little beside it
        anchors.fill: parent
        anchors.margins: -12 // up to what stands above and below
        anchors.leftMargin: -20
        anchors.rightMargin: -20
        input: area
        seen: area
    }
    T.TextArea {
        id: area
        anchors.fill: parent
        focus: true
        wrapMode: TextEdit.Wrap
        textFormat: TextEdit.PlainText
        persistentSelection: true // for the buttons around the text
        color: Theme.palette.text
        selectionColor: Qt.alpha(Theme.palette.primary, 0.3)
        selectedTextColor: color
        font.family: Theme.fontFamily
        font.hintingPreference: Font.PreferNoHinting // hinting makes some sizes bold
        font.pointSize: Theme.points(16 * Theme.textFactor)
        font.weight: 410
        inputMethodHints: Qt.ImhMultiLine
        Accessible.name: root.hint
        Keys.onPressed: event => {
            const bold = event.matches(StandardKey.Bold)
            event.accepted = bold || event.matches(StandardKey.Italic)
            if (event.accepted && !event.isAutoRepeat) typing.apply(bold ? JournalRichCommand.Bold : JournalRichCommand.Italic)
            if (event.matches(StandardKey.Undo)) root.undoing(event)
        }
        Component.onCompleted: typing.input = area // from here on its document has the text that it was given

        PulledSelection {}
    }
    EditMenuArea {
        id: menu
        anchors.fill: parent
        input: area
        entry: typing
    }
}
