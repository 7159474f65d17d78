import QtQuick
import Tandri

// Every text of the program: sizes in logical pixels, line heights as a factor of the size. The digits of
// our fonts have equal widths. `maximumLineCount` cuts a text with an ellipsis.
Text {
    property int textStyle: TextStyle.BodyMedium
    property real size: look.size
    property int weight: look.weight
    property real lineFactor: look.lineFactor
    property real above: 0 // room over the first line, in place of topPadding
    property real below: 0
    property bool written: false // by somebody, perhaps in Arabic: it begins where its language does

    readonly property textLook look: Theme.text(textStyle)
    readonly property real scaledSize: size * Theme.textFactor
    readonly property point linePadding: Theme.linePadding(font, scaledSize, lineHeight)

    textFormat: Text.PlainText
    wrapMode: maximumLineCount === 1 ? Text.NoWrap : Text.Wrap
    elide: Text.ElideRight
    horizontalAlignment: written ? undefined : Text.AlignLeft // a name stays with what it belongs to
    color: look.muted ? Theme.palette.textMuted : Theme.palette.text
    font.family: Theme.fontFamily
    font.hintingPreference: Font.PreferNoHinting // hinting makes some sizes bold
    font.pointSize: Theme.points(scaledSize)
    font.weight: weight + 10 // between two weights of a font, Qt would choose by chance
    lineHeightMode: Text.FixedHeight
    lineHeight: Math.round(scaledSize * lineFactor)
    topPadding: above + linePadding.x
    bottomPadding: below + linePadding.y
    Accessible.role: Accessible.StaticText // a plain Text is silent
    Accessible.name: text
}
