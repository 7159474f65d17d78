import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property ParentingGrowthScreenState screen

    title: qsTr("宝宝成长")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取育儿记录")
    hasRefresh: true
    onRefresh: root.screen.refresh()

    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 0

            StageHero {
                eyebrow: root.screen.age
                title: qsTr("每一点成长，\n都值得记住")
                subtitle: qsTr("留下变化，不比较快慢。")
                illustration: "assets/illustrations/tandri_baby_growth.png"
                tint: Theme.palette.secondarySoft
            }
            GridLayout {
                Layout.fillWidth: true
                Layout.topMargin: 16
                columns: width >= 300 && 14 * Theme.textFactor <= 20 ? 2 : 1
                columnSpacing: 10
                rowSpacing: 10

                TandriFilledButton {
                    Layout.preferredWidth: 1
                    expands: true
                    icon.name: "straighten"
                    text: qsTr("记录测量")
                    onClicked: root.screen.addMeasurement()
                }
                TandriOutlinedButton {
                    Layout.preferredWidth: 1
                    expands: true
                    icon.name: "auto_awesome"
                    text: qsTr("记录瞬间")
                    onClicked: root.screen.addMoment()
                }
            }
            StageGuideBannerCard { stage: "parenting" }
            TandriSectionHeader {
                title: qsTr("测量趋势")
            }
            MeasurementTrendCard { screen: root.screen }
            TandriFootnote {
                text: qsTr("仅展示个人记录，不作生长发育或健康诊断。")
            }
        }
        secondary: Column {
            MeasurementHistory {
                width: parent.width
                screen: root.screen
            }
            GrowthMoments {
                width: parent.width
                screen: root.screen
            }
        }
    }
}
