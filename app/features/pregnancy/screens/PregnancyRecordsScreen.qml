import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property PregnancyRecordsScreenState screen

    title: qsTr("胎动记录")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取胎动记录")

    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 16

            KickSummaryHero {}
            TandriGroup {
                TandriRow {
                    leading: TandriIconTile {
                        icon: "favorite"
                        tint: Theme.palette.primarySoft
                        foreground: Theme.palette.primary
                    }
                    title: qsTr("妈妈照护")
                    subtitle: root.screen.care.count === 0 ? qsTr("记录孕期饮食、补水、休息与心情")
                        : AppText.fill(qsTr("已记录 {0} 条孕期妈妈照护"), [root.screen.care.count])
                    tappable: true
                    onTap: root.screen.openMotherCare()
                }
            }
            KickExportGroup {}
        }
        secondary: ColumnLayout {
            spacing: 0

            PillChoices {
                bottomPadding: root.screen.view === 2 ? 16 : 0 // else a title follows
                options: [
                    { value: 0, label: qsTr("历史"), icon: "history" },
                    { value: 1, label: qsTr("趋势"), icon: "bar_chart" },
                    { value: 2, label: qsTr("妈妈照护"), icon: "favorite" }
                ]
                selected: root.screen.view
                onChosen: view => root.screen.view = view ?? 0
            }
            KickHistorySection {
                Layout.fillWidth: true
                visible: root.screen.view === 0
            }
            KickTrendSection {
                Layout.fillWidth: true
                visible: root.screen.view === 1
            }
            PregnancyCareHistory {
                Layout.fillWidth: true
                visible: root.screen.view === 2
                screen: root.screen
            }
        }
    }
}
