pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property ParentingTodayScreenState screen

    titleBar: false
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取育儿记录")
    alsoUnread: TandriGroup {
        ParentingSafetyRow { screen: root.screen }
    }
    hasRefresh: true
    onRefresh: root.screen.refresh()

    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 0

            StageHero {
                eyebrow: root.screen.eyebrow
                title: root.screen.title
                subtitle: root.screen.subtitle
                illustration: "assets/illustrations/tandri_daily_journal.png"
                stageSwitch: StageSwitchChip {}
                hasSettings: true
                onSettings: root.screen.openSettings()
                stats: HeroStatRow {
                    columns: width >= 160 * Theme.textFactor ? 2 : 1

                    HeroStat { // has a row of its own: when the baby last ate is what one looks for at night
                        Layout.columnSpan: parent.columns
                        label: qsTr("今日喂养")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.feedings])
                        detail: root.screen.feedingNote
                        strongDetail: true
                        tappable: true
                        onTap: root.screen.openFeeding()
                    }
                    HeroStat {
                        label: qsTr("换尿布")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.diapers])
                        tappable: true
                        onTap: root.screen.openDiaper()
                    }
                    HeroStat {
                        label: qsTr("睡眠")
                        value: root.screen.sleep
                        tappable: true
                        onTap: root.screen.openRecords()
                    }
                }
            }
            CelebrationCard { screen: root.screen }
            StageGuideBannerCard { stage: "parenting" }
            TandriGroup {
                Layout.topMargin: 16
                visible: !root.screen.hasBirthDate

                TandriRow {
                    leading: TandriIconTile { icon: "cake" }
                    title: qsTr("宝宝出生日期")
                    subtitle: qsTr("尚未设置出生日期")
                    tappable: true
                    onTap: root.screen.askBirthDate()
                }
            }
            SleepCard {
                Layout.fillWidth: true
                Layout.topMargin: 16
                onTap: root.screen.openSleep()
            }
        }
        secondary: ColumnLayout {
            spacing: 0

            TandriSectionHeader {
                topPadding: 4
                title: qsTr("记一笔")
            }
            RepeatFeedingBanner {
                Layout.fillWidth: true
                Layout.bottomMargin: 12
                visible: root.screen.lastFeeding
                screen: root.screen
            }
            QuickActionGrid {
                actions: root.screen.quickActions
                onChosen: index => root.screen.chooseAction(index)
            }
            TandriDayRhythmStrip {
                readonly property var today: root.screen.rhythm
                readonly property var yesterday: root.screen.yesterdaysRhythm

                Layout.fillWidth: true
                Layout.topMargin: 16
                title: qsTr("24h 喂睡节律")
                todaySpans: today.spans
                todayFeeds: today.feeds
                yesterdaySpans: yesterday.spans
                yesterdayFeeds: yesterday.feeds
                events: today.events
                trailing: SectionLink {
                    label: qsTr("查看全部")
                    onTap: root.screen.openRecords()
                }
            }
            TandriSectionHeader { title: qsTr("最近记录") }
            ParentingEventGroup {
                screen: root.screen
                events: root.screen.latest
                emptyText: qsTr("还没有记录，从上方记一笔开始。")
            }
        }
    }
    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 0

            SupplementPlans { screen: root.screen }
            TandriSectionHeader { title: qsTr("妈妈与安全") }
            TandriGroup {
                MotherCareRow {
                    title: qsTr("妈妈，今天感觉怎么样？")
                    count: root.screen.careCount
                    onTap: root.screen.openMotherCare()
                }
                TandriRow {
                    leading: TandriIconTile { icon: "event_available" }
                    title: qsTr("产后恢复与随访")
                    tappable: true
                    onTap: root.screen.openRecovery()
                }
                ParentingSafetyRow { screen: root.screen }
            }
        }
        secondary: PlayIdeas { screen: root.screen }
    }

    TandriWindowTabletop {
        tabletop: Component {
            Column {
                spacing: 12

                TandriPrimaryActionBanner {
                    width: parent.width
                    visible: !root.screen.lastFeeding
                    icon: "bolt"
                    title: qsTr("记录喂养")
                    subtitle: qsTr("床头平贴桌面 · 免视觉单指盲操")
                    actionLabel: qsTr("打开")
                    onTap: root.screen.openFeeding()
                }
                RepeatFeedingBanner {
                    width: parent.width
                    visible: root.screen.lastFeeding
                    screen: root.screen
                }
                SleepAndDiaperTiles {
                    width: parent.width
                    screen: root.screen
                }
            }
        }
    }
}
