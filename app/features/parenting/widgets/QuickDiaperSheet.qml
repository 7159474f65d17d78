pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

QuickSheet {
    id: root

    required property QuickDiaperSheetState screen

    readonly property bool describes: screen.pending >= 0
    readonly property var types: [
        {
            label: qsTr("小便"), caption: qsTr("点一下即存"), symbol: "water_drop",
            tint: Theme.palette.secondarySoft, foreground: Theme.palette.secondary
        },
        {
            label: qsTr("大便"), caption: qsTr("选色样记录"), symbol: "circle",
            tint: Theme.palette.tertiarySoft, foreground: Theme.palette.tertiary
        },
        {
            label: qsTr("大小便", "both"), caption: qsTr("大小便都有"), symbol: "auto_awesome",
            tint: Theme.palette.primarySoft, foreground: Theme.palette.primary
        }
    ]
    readonly property Item saveStool: TandriFilledButton {
        minimumHeight: 56
        icon.name: "check"
        text: AppText.fill(qsTr("一键记下{0}"), [root.screen.pendingLabel])
        labelSize: 16
        labelWeight: 700
        onClicked: root.screen.saveStool()
    }

    function moveFocus(index: int) {
        tiles.itemAt(index)?.forceActiveFocus(Qt.TabFocusReason)
    }

    sheet: screen
    title: qsTr("快速记换尿布")
    first: tiles.count ? tiles.itemAt(0) : null
    action: describes ? saveStool : null

    RelativeTimeBar { sheet: root.screen }
    GridLayout {
        id: grid

        readonly property bool stacked: width / Math.max(1, Theme.textFactor) < 310

        columns: stacked ? 1 : 3
        columnSpacing: 10
        rowSpacing: 8

        Repeater {
            id: tiles
            model: root.types.length // a number: the tiles stay when only their colours change

            QuickTile {
                required property int index
                readonly property var type: root.types[index]

                text: type.label
                caption: type.caption
                symbol: type.symbol
                tint: type.tint
                foreground: type.foreground
                stacked: grid.stacked
                selected: root.screen.pending === index
                onClicked: root.screen.choose(index)
                Keys.onLeftPressed: root.moveFocus(index - 1)
                Keys.onUpPressed: root.moveFocus(index - 1)
                Keys.onRightPressed: root.moveFocus(index + 1)
                Keys.onDownPressed: root.moveFocus(index + 1)
            }
        }
    }
    TandriText {
        Layout.fillWidth: true
        visible: root.describes
        text: qsTr("便便颜色与性状（可选）")
        size: 14
        weight: 600
    }
    ChipChoices {
        visible: root.describes
        spacing: 8
        options: root.screen.colors
        selected: root.screen.color
        onTapped: value => root.screen.color = value
    }
    ChipChoices {
        visible: root.describes
        spacing: 8
        options: root.screen.textures
        selected: root.screen.texture
        onTapped: value => root.screen.texture = value
    }
}
