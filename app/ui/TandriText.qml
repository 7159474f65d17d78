import QtQuick
import Tandri

// Every text of the program: sizes in logical pixels, line heights as a factor of the size. The digits of
// our fonts have equal widths.
Text {
    id: root

    property real size: 14
    property int weight: Font.Normal
    property real lineFactor: 1.5

    readonly property real scaledSize: size * Theme.textFactor
    readonly property real linePixels: Math.round(scaledSize * lineFactor)
    // The font's own line is centred in the design's line.
    readonly property real lead: (linePixels - metrics.height) / 2

    textFormat: Text.PlainText
    wrapMode: Text.Wrap
    color: Theme.palette.text
    font.family: Theme.fontFamily
    font.pointSize: Theme.points(scaledSize)
    font.weight: weight + 10 // between two weights of a font, Qt would choose by chance
    lineHeightMode: Text.FixedHeight
    lineHeight: linePixels
    topPadding: lead
    bottomPadding: -lead

    FontMetrics {
        id: metrics
        font: root.font
    }
}
