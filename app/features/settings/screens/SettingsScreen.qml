import QtQuick
import Tandri

TandriPage {
    id: root

    required property SettingsScreenState screen

    title: qsTr("档案与照护设置")
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取设置")

    UnsavedChangesGuard { dirty: root.screen.refused }
    TandriCompactHeader {
        eyebrow: root.screen.parenting ? qsTr("育儿阶段") : qsTr("孕期阶段")
        title: root.screen.name.trim() || qsTr("给宝宝起个小名")
        subtitle: root.screen.subtitle
        cardColor: root.screen.parenting ? Theme.palette.secondarySoft : Theme.palette.primarySoft
        footer: HeroStatRow {
            HeroStat {
                label: qsTr("预产期")
                value: root.screen.dueDate || qsTr("去设置")
                tappable: true
                onTap: root.screen.pickDueDate()
            }
            HeroStat {
                label: qsTr("出生日期")
                value: root.screen.birthDate || qsTr("去设置")
                tappable: true
                onTap: root.screen.pickBirthDate()
            }
        }
    }
    TandriAdaptiveColumns {
        primary: Column {
            ProfileSection {
                width: parent.width
                screen: root.screen
            }
            TandriSectionHeader {
                width: parent.width
                title: qsTr("重要日期")
            }
            TandriGroup {
                width: parent.width

                BirthDateRow {
                    visible: root.screen.parenting
                    screen: root.screen
                }
                TandriRow {
                    leading: TandriIconTile {
                        icon: "event_available"
                        tint: Theme.palette.primarySoft
                        foreground: Theme.palette.primary
                    }
                    title: qsTr("预产期")
                    subtitle: !root.screen.dueDate ? qsTr("未设置") : root.screen.dueDate + (root.screen.weeks ? " · " + root.screen.weeks : "")
                    trailing: TandriTextButton {
                        text: root.screen.dueDate ? qsTr("修改") : qsTr("设置")
                        Accessible.description: qsTr("预产期")
                        onClicked: root.screen.pickDueDate()
                    }
                    tappable: true
                    onTap: root.screen.pickDueDate()
                }
                BirthDateRow {
                    visible: !root.screen.parenting
                    screen: root.screen
                }
                SwitchRow {
                    visible: root.screen.offersCorrectedAge
                    icon.name: "child_friendly"
                    title: qsTr("早产宝宝按矫正月龄匹配指南")
                    subtitle: qsTr("早于预产期出生时，2岁内按预产期推算发育阶段，疫苗仍参考实际月龄")
                    value: root.screen.correctedAge
                    onChanged: on => root.screen.correctedAge = on
                }
            }
            HospitalSection {
                width: parent.width
                screen: root.screen
            }
        }
        secondary: Column {
            TandriSectionHeader {
                width: parent.width
                topPadding: 22 // level with the form beside it
                visible: root.screen.parenting
                title: qsTr("产后与育儿提醒")
            }
            TandriGroup {
                width: parent.width
                visible: root.screen.parenting

                TandriRow {
                    leading: TandriIconTile { icon: "event_available" }
                    title: qsTr("产后恢复与随访")
                    subtitle: root.screen.followUps
                    tappable: true
                    onTap: root.screen.openRecovery()
                }
                TandriRow {
                    leading: TandriIconTile { icon: "pill" }
                    title: qsTr("补充与用药计划")
                    subtitle: root.screen.plans
                    tappable: true
                    onTap: root.screen.addPlan()
                }
            }
            KickReminderSection {
                width: parent.width
                visible: !root.screen.parenting || options.anyOn
                options: root.screen.reminders
                parenting: root.screen.parenting
            }
            KickReminderFeedback {
                width: parent.width
                inset: true
            }
            TandriSectionHeader {
                width: parent.width
                topPadding: 22
                title: qsTr("通用")
            }
            TandriGroup {
                width: parent.width

                TandriRow {
                    title: qsTr("语言")
                    trailing: LanguageSetting {}
                }
            }
            TandriFootnote {
                width: parent.width
                text: qsTr("本 APP 仅供辅助记录，不能替代医疗建议。如发现胎动异常，请立即就医。")
            }
        }
    }
}
