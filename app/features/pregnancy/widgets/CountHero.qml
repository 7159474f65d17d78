import QtQuick
import QtQuick.Layouts
import Tandri

// How the count stands: time, kicks and how far it has come.
TandriSurface {
    id: root

    required property CountingScreenState screen

    readonly property color accent: screen.targetReached ? Theme.palette.secondary : Theme.palette.primary
    readonly property heroLook look: Theme.palette.hero(Theme.palette.primarySoft)

    implicitHeight: content.implicitHeight + 36
    raised: true
    radius: 26
    color: look.start
    endColor: look.end
    border.color: look.outline

    TandriNightArt { // outside the layout, which would give it the size of its file
        id: art
        x: root.width - 18 - width
        y: content.y + (counts.height - height) / 2
        width: 125
        height: 104
        visible: content.width >= 260 * Theme.textFactor // large texts need its place
        source: "qrc:/assets/illustrations/tandri_pregnancy.png"
    }
    ColumnLayout {
        id: content
        x: 18
        y: 18
        width: root.width - 36
        spacing: 0

        ColumnLayout {
            id: counts
            Layout.fillWidth: true
            Layout.rightMargin: art.visible ? art.width + 8 : 0
            spacing: 6

            CrispRectangle {
                implicitWidth: timer.width + 24
                implicitHeight: timer.height + 10
                radius: height / 2
                color: Theme.palette.glass
                Accessible.role: Accessible.StaticText
                Accessible.name: qsTr("计时") + " " + root.screen.time

                Row {
                    id: timer
                    anchors.centerIn: parent
                    spacing: 6

                    TandriIcon {
                        anchors.verticalCenter: parent.verticalCenter
                        name: "timer"
                        size: 17
                        color: Theme.palette.primary
                    }
                    TandriText {
                        text: root.screen.time
                        size: 14
                        weight: 700
                        Accessible.ignored: true
                    }
                }
            }
            RowLayout {
                spacing: 8

                TandriText {
                    Layout.alignment: Qt.AlignBaseline
                    text: root.screen.kicks
                    size: 52
                    weight: 800
                    lineFactor: 1.15
                    color: root.accent
                }
                TandriText {
                    Layout.fillWidth: true
                    Layout.alignment: Qt.AlignBaseline
                    text: root.screen.ten ? qsTr("/ 10 次") : qsTr("次（12h内）")
                    size: 15
                    weight: 600
                    color: Theme.palette.textMuted
                }
            }
            TandriText {
                Layout.fillWidth: true
                opacity: root.screen.hiccups > 0 ? 1 : 0 // its place stays: the first hiccup moves no button
                text: AppText.fill(qsTr("打嗝 {0} 次（不计入）"), [root.screen.hiccups])
                Accessible.ignored: root.screen.hiccups === 0
                size: 12.5
                color: Theme.palette.textMuted
            }
        }
        TandriProgress {
            Layout.fillWidth: true
            Layout.topMargin: 14
            implicitHeight: 8
            value: root.screen.progress
            trackColor: Theme.palette.glass
            valueColor: root.accent
            semanticLabel: root.screen.status
        }
        RowLayout {
            Layout.topMargin: 10
            spacing: 6

            TandriIcon {
                visible: root.screen.targetReached
                name: "check_circle"
                size: 18
                color: root.accent
            }
            TandriText {
                Layout.fillWidth: true
                text: root.screen.status
                size: 13
                weight: root.screen.targetReached ? 600 : Font.Normal
                color: root.screen.targetReached ? root.accent : Theme.palette.textMuted
            }
        }
    }
}
