pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// Texts one below the other, each behind a dot.
Column {
    id: root

    property var texts: []
    property color color: Theme.palette.text
    property int weight: 400

    spacing: 8

    Repeater {
        model: root.texts.length

        Row {
            id: line
            required property int index

            width: root.width
            spacing: 8

            TandriText {
                id: dot
                text: "•"
                weight: 700
                lineFactor: 1.6
                color: root.color
                Accessible.ignored: true
            }
            TandriText {
                width: line.width - dot.width - 8
                text: root.texts[line.index] ?? ""
                weight: root.weight
                lineFactor: 1.6
                color: root.color
            }
        }
    }
}
