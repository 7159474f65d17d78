import QtQuick
import Tandri

// The reminders to count kicks. After the birth they only show what comes back with the next pregnancy.
Column {
    id: root

    required property KickReminderOptions options
    required property bool parenting

    component ReminderTime: TandriRow {
        id: row
        property string time
        signal change

        leading: Item { implicitWidth: 38 } // under the title of the switch
        title: qsTr("提醒时间")
        trailing: TandriTextButton {
            text: row.time
            Accessible.name: row.title + " " + row.time
            onClicked: row.change()
        }
    }

    TandriSectionHeader {
        width: parent.width
        topPadding: 22 // level with the form beside it
        title: qsTr("胎动提醒")
    }
    TandriGroup {
        width: parent.width
        visible: !root.parenting

        SwitchRow {
            icon.name: "alarm"
            title: qsTr("每日固定提醒")
            subtitle: value ? root.options.dailyTime : qsTr("关闭")
            value: root.options.daily
            onChanged: on => root.options.switchDaily(on)
        }
        ReminderTime {
            width: parent.width
            visible: root.options.daily
            time: root.options.dailyTime
            onChange: root.options.pickDailyTime()
        }
        SwitchRow {
            icon.name: "more_time"
            title: qsTr("超时提醒")
            subtitle: qsTr("超过4小时未记录时提醒")
            value: root.options.afterSession
            onChanged: on => root.options.switchAfterSession(on)
        }
        SwitchRow {
            icon.name: "flag"
            title: qsTr("目标观察提醒")
            subtitle: AppText.fill(qsTr("当天{0}:00前记录较少时，提醒你继续观察宝宝节奏"), [root.options.fewKicksHour])
            value: root.options.fewKicks
            onChanged: on => root.options.switchFewKicks(on)
        }
        ReminderTime {
            width: parent.width
            visible: root.options.fewKicks
            time: String(root.options.fewKicksHour).padStart(2, "0") + ":00"
            onChange: root.options.pickFewKicksHour()
        }
        SwitchRow {
            icon.name: "insights"
            title: qsTr("规律时间提醒")
            subtitle: qsTr("根据历史规律，在宝宝活跃时段自动提醒")
            value: root.options.busyHours
            onChanged: on => root.options.switchBusyHours(on)
        }
        TandriRow {
            leading: TandriIconTile { icon: "schedule" }
            title: qsTr("检测到的活跃时段")
            subtitle: root.options.hours
            trailing: Column {
                TandriText {
                    visible: root.options.hoursKnown && root.options.busyHours
                    rightPadding: 16
                    text: qsTr("已开启")
                    size: 14
                    color: Theme.palette.secondary
                }
                TandriTextButton {
                    visible: root.options.hoursKnown && !root.options.busyHours
                    text: qsTr("开启", "a button")
                    Accessible.description: qsTr("规律时间提醒")
                    onClicked: root.options.enableBusyHours()
                }
            }
        }
    }
    TandriGroup {
        width: parent.width
        visible: root.parenting

        TandriRow {
            leading: TandriIconTile { icon: "notifications_paused" }
            title: root.options.pause
            subtitle: qsTr("原设置会保留，切回孕期后按原设置恢复。")
        }
        TandriRow {
            leading: TandriIconTile { icon: "tune" }
            title: qsTr("保留的提醒设置")
            subtitle: root.options.kept
        }
    }
    TandriFootnote {
        width: parent.width
        visible: !root.options.available
        text: PlatformCapabilities.reminderUnavailable
    }
}
