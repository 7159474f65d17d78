import QtQuick
import Tandri

// A text on one line that gets smaller, down to `least` of its size, before it is cut.
Item {
    id: root

    property alias text: words.text
    property alias size: words.size
    property alias weight: words.weight
    property alias color: words.color
    property alias horizontalAlignment: words.horizontalAlignment
    property real least: 0.75

    readonly property real fullWidth: Theme.textWidth(text, words.font) + 1
    readonly property real fit: Math.max(least, Math.min(1, width / fullWidth))

    implicitWidth: fullWidth
    implicitHeight: words.implicitHeight
    Accessible.role: Accessible.StaticText
    Accessible.name: text

    TandriText {
        id: words
        width: root.width / root.fit
        maximumLineCount: 1
        Accessible.ignored: true
        transform: Scale {
            origin.y: words.baselineOffset
            xScale: root.fit
            yScale: root.fit
        }
    }
}
