pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The timer of both breasts, or how long a feeding took that is already over.
ColumnLayout {
    id: root

    required property QuickFeedingSheetState screen

    readonly property Item first: right.side.running || right.side.recommended ? right : left

    Layout.fillWidth: true
    spacing: 14

    TandriSurface {
        Layout.fillWidth: true
        implicitHeight: hint.height + 24
        color: Theme.palette.tertiaryFaint
        border.color: "transparent"
        radius: 16

        TandriIcon {
            x: 12
            y: 12
            name: "auto_awesome"
            size: 18
            color: Theme.palette.tertiary
        }
        TandriText {
            id: hint
            x: 40
            y: 12
            width: parent.width - 52
            text: root.screen.hint
            size: 13
        }
    }
    GridLayout {
        columns: root.width >= 290 ? 2 : 1
        columnSpacing: 10
        rowSpacing: 10

        NursingSideCard {
            id: left
            side: root.screen.sides[0]
            onClicked: root.screen.toggleSide(side.side)
            Keys.onRightPressed: right.forceActiveFocus(Qt.TabFocusReason)
            Keys.onDownPressed: right.forceActiveFocus(Qt.TabFocusReason)
        }
        NursingSideCard {
            id: right
            side: root.screen.sides[1]
            onClicked: root.screen.toggleSide(side.side)
            Keys.onLeftPressed: left.forceActiveFocus(Qt.TabFocusReason)
            Keys.onUpPressed: left.forceActiveFocus(Qt.TabFocusReason)
        }
    }
    TandriText {
        Layout.fillWidth: true
        visible: !root.screen.nursing
        text: root.screen.afterwards
        size: 13
        color: Theme.palette.textMuted
    }
    RelativeTimeBar { // one that was chosen for a bottle holds here too
        property bool chosen: false

        visible: chosen && !root.screen.nursing
        sheet: root.screen
        onSelectedChanged: chosen = chosen || selected !== 0
    }
    Flow {
        Layout.fillWidth: true
        visible: !root.screen.nursing
        spacing: 8

        Repeater {
            model: [5, 10, 15, 20]

            TandriActionChip {
                required property int modelData
                text: AppText.fill(qsTr("{0} 分钟"), [modelData])
                onClicked: root.screen.saveNursing(modelData)
            }
        }
    }
}
