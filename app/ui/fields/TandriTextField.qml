pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A text input with its label, error line and counter. Once somebody types, the text is the user's: a changed
// `text` shows when the focus has gone, or at once with takeText(). So keep what `changed` reports.
FocusScope {
    id: root

    Layout.fillWidth: true

    property string text
    property string label
    property string hint
    property string note // explains the field under it, as long as there is no error
    property string error
    property string icon // a symbol before the text
    property string suffix // a unit after it
    property alias trailing: trailing.item // a button after it
    property int minLines: 1
    property int maxLines: 1 // 0: as many as the text needs
    property int maxLength: 0 // in visible characters; 0: no limit
    property alias countsCodePoints: typing.countsCodePoints // an emoji may have several
    property bool counted: true // a limit shows its counter
    property bool digitsOnly: false
    property bool masked: false
    property bool compact: false
    property bool quiet: false // a side note: slanted, in the muted colour
    property real size: 15
    property int weight: Font.Normal
    property int inputMethodHints: Qt.ImhNone
    property alias searches: typing.searches
    property alias leavesOnEscape: typing.leavesOnEscape // else Escape closes the dialog or list around it
    // The Enter key begins a line (Qt.EnterKeyReturn), moves on (Qt.EnterKeyNext) or submits.
    property int enterKey: oneLine ? Qt.EnterKeyDone : Qt.EnterKeyReturn

    // What TandriTextFormField shows otherwise.
    property alias labelText: labelText
    property alias errorText: errorText
    property int labelGap: compact ? 4 : 8
    property bool outlinesError: false

    readonly property bool oneLine: maxLines === 1
    readonly property Item input: (place.item as TextLine) ?? (place.item as TextLines)?.input ?? null

    signal changed(string text)
    signal submitted

    function takeText() { typing.takeModel() }
    function selectAll() { typing.selectAll() }
    function openMenu(x: real, y: real) { menu.openMenu(x, y) }

    implicitWidth: 280
    implicitHeight: column.implicitHeight
    onActiveFocusChanged: if (!activeFocus) place.focus = true // whoever comes back wants to type, not `trailing`

    TextEntry {
        id: typing
        input: root.input
        model: root.text
        maxLength: root.maxLength
        digitsOnly: root.digitsOnly
        enterKey: root.enterKey
        leavesOnEscape: (root.ScreenView.route?.kind ?? Route.Page) === Route.Page
        onChanged: text => root.changed(text)
        onLeft: root.focus = false
        onMenuRequested: at => menu.openMenu(at.x, at.y)
        onSubmitted: root.submitted()
    }

    ColumnLayout {
        id: column
        width: root.width
        spacing: 0

        TandriText {
            id: labelText
            Layout.fillWidth: true
            Layout.bottomMargin: root.labelGap
            visible: text
            text: root.label
            textStyle: TextStyle.LabelLarge
            size: root.compact ? 12 : 15
            color: root.compact ? Theme.palette.textMuted : Theme.palette.text
            Accessible.ignored: true
        }

        CrispRectangle {
            id: frame

            readonly property int inset: root.compact ? 0 : 12
            readonly property bool faulty: root.outlinesError && root.error !== ""

            Layout.fillWidth: true
            implicitHeight: Math.max(24, place.implicitHeight, root.oneLine ? 0 : hint.implicitHeight)
                + (root.compact ? 12 : 24)
            radius: 14
            opacity: root.enabled ? 1 : 0.5
            color: root.compact ? "transparent" : Theme.palette.muted
            border.width: root.compact ? 0 : root.activeFocus || faulty ? 1.5 : 1
            border.color: faulty ? Theme.palette.alert
                : root.activeFocus ? Theme.palette.primary : Theme.palette.borderStrong

            Behavior on color { ColorAnimation { duration: Theme.duration } }
            Behavior on border.color { ColorAnimation { duration: Theme.duration } }

            BesideText {
                anchors.fill: parent
                input: root.input
                seen: place
            }

            RowLayout {
                anchors.fill: parent
                anchors.leftMargin: frame.inset
                anchors.rightMargin: frame.inset
                anchors.topMargin: root.compact ? 6 : 12
                anchors.bottomMargin: anchors.topMargin
                spacing: 8

                TandriIcon {
                    Layout.alignment: root.oneLine ? Qt.AlignVCenter : Qt.AlignTop
                    visible: root.icon !== ""
                    name: root.icon
                    size: 20
                    color: Theme.palette.textMuted
                }
                Item {
                    Layout.fillWidth: true
                    Layout.fillHeight: true

                    TandriText {
                        id: hint
                        width: parent.width
                        height: root.oneLine ? parent.height : implicitHeight
                        visible: (root.input?.length ?? 1) === 0 && !(root.input?.preeditText ?? "")
                        verticalAlignment: root.oneLine ? Text.AlignVCenter : Text.AlignTop
                        text: root.hint
                        size: root.size
                        font.italic: root.quiet
                        lineFactor: 1.4
                        maximumLineCount: root.oneLine ? 1 : 100
                        fontSizeMode: root.oneLine ? Text.HorizontalFit : Text.FixedSize // before it is cut
                        minimumPointSize: Theme.points(0.75 * hint.scaledSize)
                        elide: Text.ElideRight
                        color: Theme.palette.textMuted
                        Accessible.ignored: true
                    }
                    Loader {
                        id: place
                        anchors.fill: parent
                        anchors.rightMargin: root.oneLine ? 0 : -8
                        focus: true
                        Component.onCompleted: setSource(root.oneLine ? "TextLine.qml" : "TextLines.qml", { field: root })
                    }
                    EditMenuArea {
                        id: menu
                        anchors.fill: parent
                        input: root.input
                        entry: typing
                        secret: root.masked
                    }
                }
                TandriText {
                    visible: root.suffix !== ""
                    text: root.suffix
                    size: root.size
                    lineFactor: 1.4
                    color: Theme.palette.textMuted
                }
                Slot { id: trailing }
            }
        }

        LiveText {
            id: errorText
            Layout.fillWidth: true
            Layout.topMargin: 6
            visible: text
            text: root.error
            color: Theme.palette.alert
        }
        TandriText {
            Layout.fillWidth: true
            Layout.topMargin: 6
            visible: text && !root.error
            text: root.note
            size: 12
            color: Theme.palette.textMuted
            Accessible.ignored: true // the input says it
        }
        TandriText {
            Layout.topMargin: 4
            Layout.alignment: Qt.AlignRight
            visible: root.counted && root.maxLength > 0
            text: typing.length + "/" + root.maxLength
            textStyle: TextStyle.BodySmall
        }
    }
}
