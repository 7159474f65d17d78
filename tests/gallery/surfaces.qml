import QtQuick
import Tandri

Rectangle {
    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 24

        TandriSurface {
            width: parent.width
            height: 120
            raised: true
            TapArea {
                anchors.fill: parent
                radius: 22
                text: "card"
                focus: true
            }
            TandriText {
                anchors.centerIn: parent
                text: qsTr("今天") + " 12:30 Kicks"
                weight: 600
            }
        }
        Row {
            spacing: 16
            TandriIcon { name: "favorite" }
            TandriIcon { name: "favorite"; filled: true }
            TandriIcon { name: "wb_sunny"; size: 40 }
        }
        Repeater {
            model: [400, 500, 600, 700, 800]
            TandriText {
                required property int modelData
                width: parent.width
                text: "让记录，有个安心的家 0123456789 Calm records, 1:11 " + modelData
                weight: modelData
                size: 15
            }
        }
    }
}
