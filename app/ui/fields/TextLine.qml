import QtQuick
import QtQuick.Templates as T
import Tandri

// The text of a TandriTextField of one line.
T.TextField {
    id: root

    required property var field // the TandriTextField
    readonly property string spokenName: field.label || field.hint // Qt tells no Accessible.name of a masked text

    focus: true
    implicitHeight: contentHeight
    verticalAlignment: TextInput.AlignVCenter
    color: field.quiet ? Theme.palette.textMuted : Theme.palette.text
    selectionColor: Qt.alpha(Theme.palette.primary, 0.3)
    selectedTextColor: color
    font.family: Theme.fontFamily
    font.hintingPreference: Font.PreferNoHinting // hinting makes some sizes bold
    font.pointSize: Theme.points(field.size * Theme.textFactor)
    font.weight: field.weight + 10
    font.italic: field.quiet
    echoMode: field.masked ? TextInput.Password : TextInput.Normal
    inputMethodHints: field.inputMethodHints | (field.digitsOnly ? Qt.ImhDigitsOnly : 0)
    EnterKey.type: field.enterKey
    // What does not fit is cut at its end, but for who types there. A click finds the text where it stood.
    function scroll() {
        const seen = cursorRectangle.x >= 0 && cursorRectangle.x <= width
        if (!activeFocus || (focusReason !== Qt.MouseFocusReason && !seen))
            ensureVisible(activeFocus ? cursorPosition : 0)
    }
    onTextChanged: if (!activeFocus) later.start()
    onWidthChanged: later.start()
    onActiveFocusChanged: if (Window.active) later.start() // else only the window was left
    Timer {
        id: later
        interval: 0
        onTriggered: root.scroll()
    }

    Accessible.name: spokenName
    Accessible.description: field.error || field.note
}
