import QtQuick
import QtQuick.Layouts
import Tandri

// Stands above the pages while a breast-feeding or a sleep runs, and ends it without leaving the page.
Item {
    id: root

    property alias tab: live.tab

    readonly property bool shown: live.nursing || live.sleeping
    readonly property color accent: live.nursing ? Theme.palette.primary : Theme.palette.secondary
    readonly property color soft: live.nursing ? Theme.palette.primarySoft : Theme.palette.secondarySoft

    // Large texts leave no room for the buttons beside them.
    readonly property bool tight: words.fullWidth + 6 + buttons.implicitWidth > row.width

    implicitHeight: shown ? capsule.height + 8 : 0

    LiveTimer { id: live }

    TandriSurface {
        id: capsule
        x: (parent.width - width) / 2
        y: 8
        width: Math.min(live.nursing ? 520 : 480, parent.width - 32)
        height: row.implicitHeight + 8
        visible: root.shown
        radius: Math.min(height / 2, 24)
        color: Theme.palette.isNight ? Theme.palette.muted : root.soft
        border.color: Qt.alpha(root.accent, 110 / 255)

        TapArea {
            anchors.fill: parent
            radius: capsule.radius
            ringInset: 1 // the page begins right below
            text: live.title
            onClicked: live.open()
        }
        GridLayout {
            id: row
            x: 14
            y: 4
            width: parent.width - 18
            columns: root.tight ? 1 : 2
            columnSpacing: 6
            rowSpacing: 0

            RowLayout {
                id: words

                readonly property real fullWidth: 22 + title.implicitWidth + (clock.visible ? 6 + clock.implicitWidth : 0)

                Layout.fillWidth: true
                Layout.topMargin: root.tight ? 6 : 0
                spacing: 6

                TandriIcon {
                    name: live.sleeping ? "bedtime" : live.paused ? "pause_circle" : "timer"
                    size: 16
                    color: root.accent
                }
                TandriText {
                    id: title
                    Layout.fillWidth: true
                    Layout.maximumWidth: Math.ceil(implicitWidth)
                    text: live.title
                    size: 12.5
                    weight: 800
                    maximumLineCount: 1
                }
                TandriText { // is never cut
                    id: clock
                    visible: live.nursing
                    text: "· " + live.clock
                    size: 12.5
                    weight: 800
                }
                Item { Layout.fillWidth: true }
            }
            RowLayout {
                id: buttons
                Layout.alignment: Qt.AlignRight
                spacing: 6

                TandriTextButton {
                    visible: live.nursing
                    text: qsTr("换侧")
                    labelSize: 11.5
                    labelWeight: 700
                    hoverColor: Qt.alpha(root.accent, 0.12)
                    pressColor: Qt.alpha(root.accent, 0.2)
                    radius: height / 2
                    minimumHeight: 32
                    horizontalPadding: 12
                    verticalPadding: 6
                    onClicked: live.switchSide()
                }
                TandriFilledButton {
                    text: live.nursing ? qsTr("完成") : qsTr("醒了")
                    labelSize: 11.5
                    labelWeight: 700
                    color: root.accent
                    hoverColor: Qt.alpha(color, 0.9)
                    pressColor: Qt.darker(color, 1.2)
                    foreground: live.nursing ? Theme.palette.onPrimary : Theme.palette.onSecondary
                    radius: height / 2
                    minimumHeight: 32
                    horizontalPadding: 14
                    verticalPadding: 6
                    onClicked: live.nursing ? live.finish() : live.wake()
                }
            }
        }
    }
}
