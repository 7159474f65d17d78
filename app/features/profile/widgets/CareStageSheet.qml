import QtQuick
import QtQuick.Layouts
import Tandri

TandriSheet {
    id: root

    required property CareStageSheetState screen

    hasHandle: true
    Accessible.name: qsTr("现在处于哪个阶段？")

    ColumnLayout {
        spacing: 0

        TandriText {
            Layout.fillWidth: true
            Layout.leftMargin: 20
            Layout.rightMargin: 20
            Layout.topMargin: 16
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("现在处于哪个阶段？")
            textStyle: TextStyle.TitleMedium
            Accessible.role: Accessible.Heading
        }
        TandriText {
            Layout.fillWidth: true
            Layout.leftMargin: 20
            Layout.rightMargin: 20
            Layout.topMargin: 4
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("随时可以切换，已有记录都会保留。")
            size: 12.5
            color: Theme.palette.textMuted
        }
        TandriText {
            Layout.fillWidth: true
            Layout.leftMargin: 20
            Layout.rightMargin: 20
            visible: root.screen.parenting
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("切回孕期后，胎动提醒会按原设置恢复。")
            size: 12.5
            color: Theme.palette.textMuted
        }
        RowLayout {
            Layout.fillWidth: true
            Layout.margins: 20
            spacing: 12

            StageOption {
                label: qsTr("孕期")
                features: qsTr("胎动 · 产检 · 妈妈")
                illustration: "qrc:/assets/illustrations/tandri_pregnancy.png"
                accent: Theme.palette.primary
                soft: Theme.palette.primarySoft
                selected: !root.screen.parenting
                onClicked: root.screen.choose(false)
            }
            StageOption {
                label: qsTr("育儿")
                features: qsTr("喂养 · 睡眠 · 成长")
                illustration: "qrc:/assets/illustrations/tandri_postpartum.png"
                accent: Theme.palette.secondary
                soft: Theme.palette.secondarySoft
                selected: root.screen.parenting
                onClicked: root.screen.choose(true)
            }
        }
    }
}
