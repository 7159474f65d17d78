import QtQuick
import Tandri

Rectangle {
    id: root

    readonly property var fruits: [
        { label: "苹果 Apple" }, { label: "香蕉 Banana" }, { label: "樱桃 Cherry, with a name that is far too long for one line of this list" },
        { label: "葡萄 Grape" }, { label: "柠檬 Lemon" }, { label: "芒果 Mango" }, { label: "橙子 Orange" }, { label: "梨 Pear" }
    ].map((fruit, value) => ({ value, label: fruit.label }))

    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 24

        Row {
            spacing: 16
            TandriPopupMenuButton {}
            TandriPopupMenuButton { enabled: false }
            TandriPopupMenuButton {
                inline: true
                child: TandriText { text: "Inline" }
            }
            TandriPopupMenuButton {
                width: 160
                child: TandriText { text: "As a row" }
            }
        }
        TandriSelect { width: parent.width; label: "A select"; options: root.fruits; value: 2 }
        TandriSelect { width: parent.width; options: root.fruits }
        TandriSelect { width: parent.width; options: [] }
        SelectSheet {
            width: parent.width
            height: 700
            clip: true
            title: "A select's sheet"
            options: root.fruits
            selected: 2
        }
        ActionSheet {
            width: parent.width
            height: implicitHeight
            title: "A menu's sheet"
            options: root.fruits.slice(0, 3)
        }
        TandriSheet {
            width: parent.width
            height: 160
            TandriText {
                leftPadding: 20
                rightPadding: 20
                above: 20
                below: 20
                text: "Content that is higher than the sheet. ".repeat(40)
            }
        }
        TandriSurface {
            width: Math.min(parent.width, 360)
            height: list.implicitHeight
            raised: true
            OptionList {
                id: list
                anchors.fill: parent
                options: [
                    { label: "Edit", icon: "edit" }, { label: "Share", icon: "share" },
                    { label: "Delete", enabled: false }
                ]
            }
        }
    }
}
