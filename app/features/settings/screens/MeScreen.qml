import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property MeScreenState screen

    readonly property string stageLabel: stage.label || qsTr("未选择")
    readonly property bool pregnancy: stage.label !== "" && !stage.parenting

    title: qsTr("我的")
    maxWidth: 1240

    StageSwitch { id: stage }
    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 0

            StageHero {
                eyebrow: qsTr("我们的小世界")
                title: root.screen.babyName
                subtitle: root.screen.whereRecordsAre
                illustration: root.pregnancy ? "assets/illustrations/tandri_pregnancy.png" : "assets/illustrations/tandri_postpartum.png"
                tint: root.pregnancy ? Theme.palette.primarySoft : Theme.palette.secondarySoft
                hasSettings: true
                onSettings: root.screen.openSettings()
                stats: HeroStatRow {
                    HeroStat {
                        label: qsTr("当前阶段")
                        value: root.stageLabel
                        tappable: true
                        onTap: stage.showCareStageSheet()
                    }
                    HeroStat {
                        label: qsTr("数据存储")
                        value: root.screen.storage
                    }
                    HeroStat {
                        label: qsTr("宝宝档案")
                        value: root.screen.babyName
                        tappable: true
                        onTap: root.screen.openSettings()
                    }
                }
            }

            TandriGroup {
                Layout.topMargin: 16
                visible: !root.screen.cloudMode

                TandriRow {
                    leading: TandriIconTile { icon: root.screen.signedIn ? "cloud_upload" : "login" }
                    title: root.screen.signedIn ? qsTr("开启自动云同步") : qsTr("登录 / 注册账号")
                    subtitle: root.screen.signInDetails
                    tappable: true
                    onTap: root.screen.signIn()
                }
            }
            TandriGroup {
                Layout.topMargin: 16
                visible: root.screen.cloudMode && root.screen.hasAccount

                TandriRow {
                    readonly property bool reviews: root.screen.toReview > 0
                    readonly property Item calm: TandriIconTile { icon: "cloud" }
                    readonly property Item attention: TandriIconTile {
                        icon: "info"
                        tint: Theme.palette.tertiarySoft
                        foreground: Theme.palette.tertiary
                    }

                    leading: reviews ? attention : calm
                    title: reviews ? qsTr("同步有记录待核对") : root.screen.syncPaused ? qsTr("自动云同步已暂停") : qsTr("已开启自动云同步")
                    subtitle: root.screen.syncDetails
                    tappable: true
                    onTap: reviews ? root.screen.openSync() : root.screen.openAccount()
                }
            }

            TandriSectionHeader {
                title: qsTr("宝宝与家庭")
            }
            TandriGroup {
                TandriRow {
                    leading: TandriIconTile { icon: root.pregnancy ? "pregnant_woman" : "child_care" }
                    title: qsTr("当前阶段")
                    trailing: TandriText {
                        text: root.stageLabel
                        color: Theme.palette.textMuted
                        maximumLineCount: 1
                    }
                    tappable: true
                    onTap: stage.showCareStageSheet()
                }
                TandriRow {
                    leading: TandriIconTile { icon: "tune" }
                    title: qsTr("宝宝档案与照护设置")
                    subtitle: qsTr("小名、重要日期、医院电话与提醒")
                    tappable: true
                    onTap: root.screen.openSettings()
                }
                CloudFamilyRow {}
                PregnancyHistoryRow {
                    visible: stage.parenting
                    onTap: root.screen.openPregnancyHistory()
                }
            }

            TandriSectionHeader {
                title: qsTr("交流")
            }
            TandriGroup {
                TandriRow {
                    leading: TandriIconTile { icon: "forum" }
                    title: qsTr("社区")
                    subtitle: qsTr("社区内容与私密成长记录分开保存。")
                    tappable: true
                    onTap: root.screen.openCommunity()
                }
            }
        }
        secondary: ColumnLayout {
            spacing: 0

            TandriSectionHeader {
                topPadding: 4
                title: qsTr("数据与备份")
            }
            TandriGroup {
                TandriRow {
                    visible: root.screen.hasAccount
                    leading: TandriIconTile { icon: "cloud" }
                    title: qsTr("账号与云同步")
                    subtitle: qsTr("登录状态、同步设置与退出登录")
                    tappable: true
                    onTap: root.screen.openAccount()
                }
                TandriRow {
                    visible: root.screen.syncNeedsUser
                    leading: TandriIconTile { icon: "cloud_sync" }
                    title: qsTr("同步状态与核对")
                    subtitle: root.screen.syncDetails
                    tappable: true
                    onTap: root.screen.openSync()
                }
                CloudUploadQueueLink {
                    visible: root.screen.workspace
                    scope: root.screen.workspace
                }
                TandriRow {
                    visible: root.screen.workspace
                    leading: TandriIconTile { icon: "package_2" }
                    title: qsTr("导出成长记录")
                    subtitle: qsTr("生成可离线保存的 ZIP 备份包")
                    tappable: true
                    onTap: root.screen.openCloudExports()
                }
                TandriRow {
                    visible: root.screen.hasDrafts
                    leading: TandriIconTile { icon: "edit_note" }
                    title: root.screen.cloudMode ? qsTr("未同步的本地草稿") : qsTr("草稿箱")
                    tappable: true
                    onTap: root.screen.openDrafts()
                }
                TandriRow {
                    visible: root.screen.hasRecycleBin
                    leading: TandriIconTile { icon: "delete" }
                    title: root.screen.cloudMode ? qsTr("本地回收站") : qsTr("回收站")
                    tappable: true
                    onTap: root.screen.openRecycleBin()
                }
                TandriRow {
                    visible: root.screen.hasExport
                    leading: TandriIconTile {
                        icon: root.screen.exporting ? "" : "inventory_2"

                        TandriSpinner {
                            anchors.centerIn: parent
                            visible: root.screen.exporting
                            radius: 9
                        }
                    }
                    title: root.screen.cloudMode ? qsTr("导出本地历史记录") : qsTr("导出成长记录")
                    subtitle: qsTr("日记、附件与可读取的索引")
                    enabled: !root.screen.exporting
                    tappable: true
                    onTap: root.screen.exportJournal()
                }
            }

            TandriSectionHeader {
                title: qsTr("偏好")
            }
            TandriGroup {
                TandriRow {
                    leading: TandriIconTile { icon: "dark_mode" }
                    title: qsTr("界面主题")
                    subtitle: AppTheme.preference === "autoNight"
                        ? qsTr("已开启夜间自动柔光（21:00 – 06:30 自动护眼）")
                        : qsTr("深夜喂奶或数胎动可切换低眩光夜哺柔光")
                    footer: TandriSegmentedButton {
                        options: [
                            { value: "light", label: qsTr("晨光暖麻") },
                            { value: "night", label: qsTr("夜哺柔光") },
                            { value: "autoNight", label: qsTr("夜间自动") },
                            { value: "system", label: qsTr("跟随系统") }
                        ]
                        selected: AppTheme.preference
                        onChosen: preference => {
                            if (!AppTheme.save(preference))
                                root.screen.snackBars.show(qsTr("设置未能保存，请重试"))
                        }
                    }
                }
                TandriRow {
                    leading: TandriIconTile { icon: "language" }
                    title: qsTr("语言")
                    trailing: LanguageSetting { compact: true }
                }
                TandriRow {
                    leading: TandriIconTile { icon: "home" }
                    title: qsTr("启动时打开")
                    footer: TandriSegmentedButton {
                        options: [{ value: 1, label: qsTr("今天") }, { value: 0, label: qsTr("回忆") }]
                        selected: root.screen.homeDestination
                        onChosen: destination => root.screen.saveHome(destination)
                    }
                }
            }
            TandriIllustratedNote {
                Layout.topMargin: 16
                title: qsTr("数据隐私与保存说明")
                body: root.screen.privacyNote
                illustration: "assets/illustrations/tandri_memory_book.png"
                tint: "#faf2dc"
            }
        }
    }
}
