import QtQuick
import QtQuick.Layouts
import Tandri

// One breast: how long the baby has drunk there. A tap starts it or pauses it.
TapArea {
    id: root

    required property var side // { label, clock, running, recommended }

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: 1
    implicitHeight: content.implicitHeight + 28
    radius: 20
    color: side.running ? Theme.palette.primarySoft : Theme.palette.muted
    text: side.label
    Accessible.description: caption.text

    Rectangle {
        anchors.fill: parent
        radius: root.radius
        color: "transparent"
        border.width: root.side.running ? 1.6 : 1
        border.color: root.side.running ? Theme.palette.primary
            : root.side.recommended ? Qt.alpha(Theme.palette.primary, 0.45) : Theme.palette.border
    }
    ColumnLayout {
        id: content
        x: 12
        y: 14
        width: parent.width - 24
        spacing: 4

        RowLayout {
            Layout.alignment: Qt.AlignHCenter
            spacing: 4

            TandriIcon {
                name: root.side.running ? "pause" : "play_arrow"
                size: 20
                filled: true
                color: Theme.palette.primary
            }
            TandriText {
                Layout.fillWidth: true
                text: root.side.label
                size: 14
                weight: 600
                Accessible.ignored: true
            }
        }
        FittingText {
            Layout.fillWidth: true
            horizontalAlignment: Text.AlignHCenter
            text: root.side.clock
            size: 30
            weight: 700
            least: 0.5
            color: root.side.running ? Theme.palette.primary : Theme.palette.text
        }
        TandriText {
            id: caption
            Layout.fillWidth: true
            horizontalAlignment: Text.AlignHCenter
            text: root.side.running ? qsTr("计时中 · 点按暂停") : root.side.recommended ? qsTr("推荐本侧开始") : qsTr("点按开始")
            size: 12
            color: Theme.palette.textMuted
            Accessible.ignored: true
        }
    }
}
