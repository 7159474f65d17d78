pragma ComponentBehavior: Bound
import QtQuick
import Tandri

TandriPage {
    id: root

    required property PostpartumScreenState screen

    title: qsTr("产后恢复与随访")

    TandriCompactHeader {
        eyebrow: qsTr("产后恢复")
        title: qsTr("恢复与随访节点")
        subtitle: qsTr("留意身体的感受，也给自己多一点关怀。")
        cardColor: Theme.palette.primarySoft
        footer: HeroStatRow {
            HeroStat {
                label: qsTr("产后")
                value: root.screen.day
                tappable: true
                onTap: root.screen.pickDate()
            }
            HeroStat {
                label: qsTr("分娩日期")
                value: root.screen.date || qsTr("去设置")
                tappable: true
                onTap: root.screen.pickDate()
            }
        }
    }
    TandriSectionHeader {
        title: qsTr("产后随访")
    }
    TandriGroup {
        TandriRow {
            leading: TandriIconTile {
                icon: "event_available"
                tint: Theme.palette.primarySoft
                foreground: Theme.palette.primary
            }
            title: qsTr("分娩日期")
            subtitle: root.screen.date || qsTr("设置后显示 3 周联系和 12 周全面检查的时间点")
            trailing: TandriTextButton {
                text: root.screen.date ? qsTr("修改") : qsTr("设置日期")
                Accessible.description: qsTr("分娩日期")
                onClicked: root.screen.pickDate()
            }
            tappable: true
            onTap: root.screen.pickDate()
        }
        Repeater {
            model: root.screen.visits.length

            TandriRow {
                id: visit
                required property int index
                readonly property var row: root.screen.visits[index] ?? { title: "", details: "", due: "", late: false }

                readonly property bool wide: width >= 480 * Theme.textFactor

                leading: TandriIconTile { icon: "stethoscope" }
                title: row.title
                subtitle: row.details
                trailing: wide ? due : null
                footer: wide ? null : due

                TandriText {
                    id: due
                    leftPadding: visit.wide ? 0 : 50 // under the other texts
                    text: visit.row.due
                    size: 13
                    weight: 700
                    color: visit.row.late ? Theme.palette.alert : Theme.palette.secondary
                }
            }
        }
        SwitchRow {
            visible: root.screen.date
            icon.name: "notifications"
            title: qsTr("系统提醒")
            subtitle: value ? qsTr("到期当天上午 9 点发送系统通知") : qsTr("关闭时只在页面内显示")
            value: root.screen.reminds
            onChanged: on => root.screen.remind(on)
        }
        TandriRow {
            visible: root.screen.date
            leading: TandriIconTile { icon: "event_busy" }
            title: qsTr("清除日期")
            subtitle: qsTr("同时关闭随访提醒")
            chevron: false
            tappable: true
            onTap: root.screen.clearDate()
        }
    }
    TandriSectionHeader {
        title: qsTr("照护与安全")
    }
    TandriGroup {
        TandriRow {
            leading: TandriIconTile { icon: "favorite" }
            title: qsTr("产妇照护")
            subtitle: qsTr("产后食谱、补水、休息、心情和不适记录")
            tappable: true
            onTap: root.screen.openMotherCare()
        }
        TandriRow {
            leading: TandriIconTile {
                icon: "health_and_safety"
                tint: Theme.palette.alertSoft
                foreground: Theme.palette.alert
            }
            title: qsTr("妈妈或宝宝不太对劲？")
            subtitle: qsTr("查看产后危险信号，并快速找到医院 / 产科联系电话。")
            tappable: true
            onTap: root.screen.openSafety()
        }
    }
    TandriFootnote {
        text: qsTr("产后记录用于帮助回看变化。妈妈或宝宝出现明显异常时，请及时联系医生。")
    }
}
