pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property HomeScreenState screen

    titleBar: false
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取胎动记录")
    alsoUnread: MovementAlertGroup { onTap: root.screen.openMovementAlert() }

    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 0

            StageHero {
                eyebrow: root.screen.eyebrow
                title: root.screen.title
                subtitle: root.screen.subtitle
                illustration: "assets/illustrations/tandri_pregnancy.png"
                tint: Theme.palette.primarySoft
                stageSwitch: StageSwitchChip {}
                hasSettings: true
                onSettings: root.screen.openSettings()
                stats: HeroStatRow {
                    HeroStat {
                        label: qsTr("今日胎动")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.kicks])
                        detail: root.screen.kicksNote
                    }
                    HeroStat {
                        label: qsTr("今日次数")
                        value: AppText.fill(qsTr("{0} 次会话"), [root.screen.sessionCount])
                        detail: root.screen.latestSession ? AppText.fill(qsTr("最近{0}"), [root.screen.latestSession]) : ""
                        tappable: true
                        onTap: root.screen.openRecords()
                    }
                }
            }
            TandriFilledButton {
                Layout.fillWidth: true
                Layout.topMargin: 16
                expands: true
                minimumHeight: 56
                labelSize: 16
                labelWeight: 700
                icon.name: "touch_app"
                text: qsTr("开始数胎动")
                onClicked: root.screen.startCounting()
            }
            StageGuideBannerCard { stage: "pregnancy" }
            MovementAlertGroup {
                Layout.topMargin: 16
                onTap: root.screen.openMovementAlert()
            }

            TandriSectionHeader {
                title: qsTr("宝宝节奏")
            }
            TandriGroup {
                TandriRow {
                    leading: CareTile { asset: "assets/icons/baby/active_period.png" }
                    title: root.screen.rhythm
                    subtitle: root.screen.activeHours
                }
                TandriRow {
                    leading: TandriIconTile { icon: root.screen.offersReminder ? "notifications_active" : "tune" }
                    title: root.screen.offersReminder ? qsTr("在活跃时段提醒我") : qsTr("记录满 5 次后自动建议提醒")
                    tappable: true
                    onTap: root.screen.offersReminder ? root.screen.enablePatternReminder() : root.screen.openSettings()
                }
            }
        }
        secondary: ColumnLayout {
            spacing: 0

            TandriSectionHeader {
                topPadding: 4
                title: qsTr("今日记录")
                trailing: SectionLink {
                    label: qsTr("查看全部")
                    onTap: root.screen.openRecords()
                }
            }
            TandriGroup {
                padding: 16
                divided: false
                visible: root.screen.sessionCount === 0

                BabyIllustration {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 168
                    height: 140
                    asset: "assets/illustrations/tandri_memory_book.png"
                }
                TandriText {
                    width: parent.width
                    above: 8
                    horizontalAlignment: Text.AlignHCenter
                    text: qsTr("今天还没有记录")
                    weight: 700
                }
                TandriText {
                    width: parent.width
                    above: 4
                    horizontalAlignment: Text.AlignHCenter
                    text: qsTr("点「开始数胎动」，记录宝宝的胎动")
                    size: 12.5
                    color: Theme.palette.textMuted
                }
            }
            TandriGroup {
                visible: root.screen.sessionCount > 0

                Repeater {
                    model: Math.min(root.screen.sessionCount, 3)

                    SessionCard {
                        required property int index
                        session: root.screen.sessions[index] ?? { title: "", details: "", kicks: 0, reached: false }
                    }
                }
            }

            TandriSectionHeader {
                title: qsTr("孕期照护")
            }
            TandriGroup {
                MotherCareRow {
                    count: root.screen.careCount
                    onTap: root.screen.openMotherCare()
                }
                TandriRow {
                    leading: CareTile { asset: "assets/icons/baby/stats.png" }
                    title: qsTr("记录 B超 生长数据")
                    subtitle: qsTr("BPD / HC / AC / FL / EFW 趋势")
                    tappable: true
                    onTap: root.screen.openGrowth()
                }
            }
            TandriGroup {
                Layout.topMargin: 16
                tint: Theme.palette.secondaryFaint

                TandriRow {
                    leading: TandriIconTile {
                        icon: "child_care"
                        tint: Theme.palette.secondarySoft
                        foreground: Theme.palette.secondary
                    }
                    title: qsTr("宝宝出生了")
                    subtitle: qsTr("确认日期，开始宝宝日常与妈妈恢复记录")
                    tappable: true
                    onTap: root.screen.openParentingTransition()
                }
            }
        }
    }

    TandriWindowTabletop {
        tabletop: Component {
            Column {
                spacing: 12

                TandriPrimaryActionBanner {
                    width: parent.width
                    icon: "monitor_heart"
                    title: qsTr("数10次法")
                    subtitle: qsTr("床头平贴桌面 · 侧卧单指开始胎动计数")
                    actionLabel: qsTr("开始")
                    roseAccent: true
                    onTap: root.screen.countTen()
                }
                TandriGroup {
                    width: parent.width
                    MotherCareRow {
                        count: root.screen.careCount
                        onTap: root.screen.openMotherCare()
                    }
                }
            }
        }
    }
}
