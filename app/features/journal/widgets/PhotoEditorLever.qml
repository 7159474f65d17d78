import QtQuick
import Tandri

// A slider with its name and its value in hundredths.
Column {
    id: root

    required property var row // { index, label, value, min }

    readonly property int hundredths: Math.sign(row.value) * Math.round(Math.abs(row.value) * 100)

    signal changed(int index, real value)
    signal changeEnd()

    Item {
        width: parent.width
        height: label.height

        TandriText {
            id: label
            width: parent.width - number.width - 8
            text: root.row.label
            size: 13
            Accessible.ignored: true
        }
        TandriText {
            id: number
            anchors.right: parent.right
            text: root.hundredths
            size: 13
            color: Theme.palette.textMuted
            Accessible.ignored: true
        }
    }
    TandriSlider {
        objectName: "photo-" + root.row.label
        width: parent.width
        height: 40
        min: root.row.min
        step: 0.01
        value: Math.max(root.row.min, Math.min(root.row.value, 1))
        text: root.row.label + " " + root.hundredths
        onChanged: value => root.changed(root.row.index, value)
        onChangeEnd: root.changeEnd()
    }
}
