import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property ParentingRecordsScreenState screen

    title: qsTr("育儿记录")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取育儿记录")
    hasRefresh: true
    onRefresh: root.screen.refresh()
    actions: Row {
        visible: root.ready

        TandriIconButton {
            icon.name: "content_copy"
            tooltip: qsTr("复制当天摘要")
            onClicked: root.screen.copySummary()
        }
        TandriIconButton {
            icon.name: "ios_share"
            tooltip: qsTr("导出当天 CSV 和摘要")
            enabled: !root.screen.exporting
            onClicked: root.screen.exportDay()
        }
    }

    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 16

            TandriCompactHeader {
                eyebrow: root.screen.dayName
                title: qsTr("当天的照护汇总")
                subtitle: qsTr("按时间顺序排列，点开可修改。")
                cardColor: Theme.palette.secondaryFaint
                footer: HeroStatRow {
                    HeroStat {
                        label: qsTr("喂养")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.feedings])
                    }
                    HeroStat {
                        label: qsTr("换尿布")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.diapers])
                    }
                    HeroStat {
                        label: qsTr("睡眠")
                        value: root.screen.sleep
                    }
                }
            }
            ParentingDayBar { screen: root.screen }
            TandriSevenDaySparkCard {
                Layout.fillWidth: true
                title: qsTr("近 7 日记录分布")
                badge: AppText.fill(qsTr("{0} 条"), [root.screen.count])
                labels: root.screen.weekDates
                counts: root.screen.weekCounts
                highlightIndex: 6
                onChosen: index => root.screen.goBy(index - 6)
            }
            TandriFilledButton {
                expands: true
                icon.name: "add"
                text: root.screen.today ? qsTr("新增记录") : qsTr("补记这一天")
                onClicked: root.screen.addRecord()
            }
        }
        secondary: Column {
            ParentingTimeline {
                width: parent.width
                screen: root.screen
            }
            ParentingMotherCare {
                width: parent.width
                screen: root.screen
            }
            TandriFootnote {
                width: parent.width
                text: qsTr("仅汇总已记录内容，不代表全天实际总量或医学判断。")
            }
        }
    }
}
