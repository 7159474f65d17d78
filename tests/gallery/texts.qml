pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The lines of a text are as high as designed, with the letters in their middle, in every font.
Rectangle {
    id: page

    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 12

        Repeater {
            model: [TextStyle.HeadlineMedium, TextStyle.HeadlineSmall, TextStyle.TitleLarge, TextStyle.TitleMedium,
                TextStyle.BodyLarge, TextStyle.BodyMedium, TextStyle.BodySmall, TextStyle.LabelLarge]
            TandriText {
                id: sample
                required property int modelData
                width: page.width - 48
                textStyle: modelData
                text: qsTr("今天") + " Hxg 12:30 田 👶"
                Repeater {
                    model: 2
                    Rectangle {
                        required property int index
                        y: index * (sample.height - 1)
                        width: parent.width
                        height: 1
                        color: Theme.palette.border
                    }
                }
            }
        }
        TandriText {
            width: 120
            size: 12.5
            maximumLineCount: 1
            text: "A single line, cut with an ellipsis"
        }
        TandriText {
            width: 200
            size: 12.5
            maximumLineCount: 2
            text: "让记录，有个安心的家。让记录，有个安心的家。让记录，有个安心的家。"
        }
        SelectableText {
            width: 200
            text: "A text to be read, of which a part is selected"
            Component.onCompleted: select(12, 30)
        }
    }
}
