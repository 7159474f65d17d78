import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property ParentingTransitionScreenState screen

    title: qsTr("迎接育儿日常")
    maxWidth: 600
    bottomBar: screen.failed ? null : saveBar

    readonly property Item saveBar: TandriSaveBar {
        label: qsTr("确认，进入育儿")
        canSave: root.screen.birthDate
        message: root.screen.error
        onSave: root.screen.confirm()
    }
    UnreadProfile {
        visible: root.screen.failed
        onRetry: root.screen.load()
    }
    ColumnLayout {
        Layout.fillWidth: true
        Layout.fillHeight: false
        visible: !root.screen.failed
        spacing: 0

        StageHero {
            eyebrow: qsTr("新的一页")
            title: qsTr("你好，小宝宝")
            subtitle: qsTr("从期待见面，到一起长大。")
            illustration: "assets/illustrations/tandri_postpartum.png"
            tint: Theme.palette.secondarySoft
        }

        TandriSectionHeader {
            title: qsTr("先确认出生日期")
        }
        TandriGroup {
            TandriRow {
                leading: TandriIconTile {
                    icon: "cake"
                    tint: Theme.palette.tertiarySoft
                    foreground: Theme.palette.tertiary
                }
                title: qsTr("宝宝出生日期")
                subtitle: root.screen.birthDate || qsTr("请选择实际出生日期")
                tappable: true
                onTap: root.screen.pickDate()
            }
        }
        TandriFootnote {
            text: root.screen.fromProfile ? qsTr("已带入档案中的出生日期，请核对后再继续。") : qsTr("宝宝月龄会从这一天开始计算。")
        }

        TandriSectionHeader {
            title: qsTr("也照顾好妈妈")
        }
        TandriGroup {
            TandriRow {
                visible: root.screen.motherDate
                leading: TandriIconTile {
                    icon: "favorite"
                    tint: Theme.palette.primarySoft
                    foreground: Theme.palette.primary
                }
                title: qsTr("保留妈妈的分娩日期")
                subtitle: root.screen.motherDate
            }
            TandriRow {
                visible: !root.screen.motherDate && root.screen.visitReminder
                title: qsTr("分娩日期待补充")
                subtitle: qsTr("已有随访提醒设置，请在产后恢复页核对日期。")
            }
            TandriSwitchListTile {
                width: parent.width
                visible: !root.screen.motherDate && !root.screen.visitReminder
                title: qsTr("分娩日期沿用宝宝出生日期")
                subtitle: qsTr("用于妈妈恢复与随访，可稍后单独调整。")
                value: root.screen.useForMother
                onChanged: value => root.screen.useForMother = value
            }
        }
        TandriFootnote {
            text: qsTr("随访提醒需要另外开启。")
        }
        TandriFootnote {
            text: qsTr("进入育儿后暂停胎动提醒，原来的开关和时间会保留。")
        }

        TandriSectionHeader {
            title: qsTr("接下来，岚栖陪你")
        }
        TandriGroup {
            TandriRow {
                leading: TandriIconTile { icon: "child_care" }
                title: qsTr("宝宝的每一天")
                subtitle: qsTr("喂养、睡眠、换尿布与成长记录")
            }
            TandriRow {
                leading: TandriIconTile {
                    icon: "spa"
                    tint: Theme.palette.primarySoft
                    foreground: Theme.palette.primary
                }
                title: qsTr("妈妈的恢复")
                subtitle: qsTr("饮食、休息、心情与产后随访")
            }
        }
        TandriFootnote {
            text: qsTr("孕期记录会保留，可在育儿「今天」和「我的」中随时回看。")
        }
    }
}
