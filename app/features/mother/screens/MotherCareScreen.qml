import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property MotherCareScreenState screen

    title: qsTr("妈妈照护")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取妈妈照护记录")

    UnsavedChangesGuard { dirty: root.screen.hasNote || note.composing }

    TandriAdaptiveColumns {
        primary: ColumnLayout {
            spacing: 0

            TandriCompactHeader {
                eyebrow: root.screen.postpartum ? qsTr("恢复有自己的节奏") : qsTr("吃好一点，休息一下")
                title: qsTr("妈妈今日照护")
                subtitle: root.screen.postpartum ? qsTr("今天的感受，也很重要。") : qsTr("留一点温柔给自己。")
                cardColor: Theme.palette.primarySoft
                footer: HeroStatRow {
                    HeroStat {
                        label: qsTr("补水")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.waterToday])
                    }
                    HeroStat {
                        label: qsTr("营养餐")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.mealsToday])
                    }
                    HeroStat {
                        label: qsTr("休息")
                        value: AppText.fill(qsTr("{0} 次"), [root.screen.restsToday])
                    }
                }
            }
            PillChoices {
                Layout.topMargin: 16
                bottomPadding: 0
                visible: root.screen.choosesStage
                options: [{ value: false, label: qsTr("孕期妈妈") }, { value: true, label: qsTr("产后妈妈") }]
                selected: root.screen.postpartum
                onChosen: value => root.screen.postpartum = value
            }
            StageGuideBannerCard { stage: root.screen.postpartum ? "postpartum" : "pregnancy" }

            TandriSectionHeader {
                title: qsTr("照顾一下自己")
                trailing: TandriText {
                    text: qsTr("点一下就记下")
                    size: 12
                    color: Theme.palette.textMuted
                }
            }
            QuickActionGrid {
                actions: root.screen.dailyActions
                onChosen: index => root.screen.quickAdd(actions[index].type)
            }

            TandriSectionHeader {
                visible: root.screen.postpartum
                title: qsTr("身体恢复")
            }
            QuickActionGrid {
                visible: root.screen.postpartum
                actions: root.screen.recoveryActions
                onChosen: index => root.screen.quickAdd(actions[index].type)
            }
            TandriSectionHeader {
                visible: root.screen.postpartum
                title: qsTr("产后心情打卡")
            }
            MoodGroup {
                visible: root.screen.postpartum
                screen: root.screen
            }

            TandriGroup {
                Layout.topMargin: 16
                visible: root.screen.opensRecovery

                TandriRow {
                    leading: TandriIconTile { icon: "event_available" }
                    title: qsTr("产后恢复与随访")
                    subtitle: qsTr("随访日期与提醒")
                    tappable: true
                    onTap: root.screen.openRecovery()
                }
            }
        }
        secondary: ColumnLayout {
            spacing: 0

            MotherNoteSection {
                id: note
                Layout.topMargin: -18 // its title stands level with the card beside it
                screen: root.screen
            }

            TandriSectionHeader {
                title: qsTr("最近妈妈记录")
            }
            MotherCareTimeline {
                screen: root.screen
            }

            TandriSectionHeader {
                title: qsTr("妈妈食谱")
                trailing: TandriText {
                    text: root.screen.postpartum ? qsTr("偏向蛋白质、膳食纤维、补水和容易入口的家常搭配。")
                        : qsTr("偏向叶酸、铁、钙、蛋白质和温和补水。")
                    size: 12
                    horizontalAlignment: Text.AlignRight
                    color: Theme.palette.textMuted
                }
            }
            MotherRecipeGroup {
                recipes: root.screen.recipes
            }
            TandriFootnote {
                text: qsTr("食谱只是日常参考。若有妊娠糖尿病、高血压、贫血、过敏、哺乳问题、产后出血、发热、明显疼痛或持续情绪低落，请按医生建议调整饮食并及时就医。")
            }
        }
    }
}
