import QtQuick
import Tandri

// Names the current care stage and lets the user change it.
TapArea {
    id: root

    readonly property color accent: stage.parenting ? Theme.palette.secondary : Theme.palette.primary

    visible: stage.label
    implicitWidth: visible ? row.width + 20 : 0
    implicitHeight: visible ? Math.max(36, row.height + 12) : 0
    radius: height / 2
    color: !Theme.palette.isNight ? Theme.palette.glass : stage.parenting ? Theme.palette.secondarySoft : Theme.palette.primarySoft
    borderColor: Qt.alpha(accent, 84 / 255)
    text: stage.label
    Accessible.description: qsTr("切换阶段")
    onClicked: stage.showCareStageSheet()

    StageSwitch { id: stage }
    TandriTooltip {
        control: root
        text: qsTr("切换阶段")
    }
    Row {
        id: row
        x: 12
        anchors.verticalCenter: parent.verticalCenter
        spacing: 6

        TandriIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: stage.parenting ? "child_care" : "pregnant_woman"
            size: 17
            color: root.accent
        }
        TandriText {
            anchors.verticalCenter: parent.verticalCenter
            text: stage.label
            size: 13
            weight: 700
            maximumLineCount: 1
            color: root.accent
            Accessible.ignored: true
        }
        TandriIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: "expand_more"
            size: 18
            color: root.accent
        }
    }
}
