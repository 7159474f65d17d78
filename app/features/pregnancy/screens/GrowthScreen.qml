import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property GrowthScreenState screen

    title: qsTr("生长记录")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取生长记录")
    actions: TandriIconButton {
        icon.name: "refresh"
        tooltip: qsTr("刷新")
        onClicked: root.screen.refresh()
    }

    UnsavedChangesGuard { dirty: root.screen.form.begun }
    Connections {
        target: root.screen
        function onSaved() { root.columnView.contentY = 0 } // where the new exam shows among the others
    }
    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 0

            GrowthHero {
                screen: root.screen
            }
            StageGuideBannerCard { stage: "pregnancy" }
            TandriSectionHeader {
                title: qsTr("生长趋势")
            }
            GrowthChartCard {
                screen: root.screen
            }
        }
        secondary: ColumnLayout {
            spacing: 0

            GrowthInputCard {
                Layout.fillWidth: true
                form: root.screen.form
                onSave: root.screen.save()
            }
            TandriSectionHeader {
                title: qsTr("历史记录")
                trailing: TandriText {
                    text: AppText.fill(qsTr("{0} 条"), [root.screen.history.count])
                    size: 12
                    color: Theme.palette.textMuted
                }
            }
            GrowthHistoryCard {
                Layout.fillWidth: true
                screen: root.screen
            }
            TandriFootnote {
                text: qsTr("生长曲线和估重仅用于整理产检报告，不能替代医生判断。若报告提示偏小、偏大、羊水或胎盘异常，请按医生建议复诊。")
            }
        }
    }
}
