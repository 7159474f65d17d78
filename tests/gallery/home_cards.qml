import QtQuick
import Tandri

Rectangle {
    id: page

    // Texts of the home pages, each in the three languages.
    function say(...texts) { return texts[["Noto Sans CJK SC", "Noto Sans CJK TC", "Open Sans"].indexOf(Theme.fontFamily)] }

    readonly property var night: [{ start: -0.1, end: 0.27 }, { start: 0.39, end: 0.45 }, { start: 0.57, end: 0.64 }]
    readonly property var feeds: [0.12, 0.3, 0.44, 0.5, 0.66]

    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 16
        y: 24
        width: Math.min(parent.width - 32, 720)
        spacing: 20

        TandriPrimaryActionBanner {
            width: parent.width
            icon: "bolt"
            title: page.say("再记一次上次喂养", "再記一次上次餵養", "Log the last feeding again")
            subtitle: page.say("配方奶 · 120 ml", "配方奶 · 120 ml", "Formula · 120 ml")
            actionLabel: page.say("一键记下", "一鍵記下", "Log it")
        }
        TandriPrimaryActionBanner {
            width: parent.width
            icon: "monitor_heart"
            title: page.say("数10次法", "數10次法", "Count to ten")
            subtitle: page.say("床头平贴桌面 · 侧卧单指开始胎动计数", "床頭平貼桌面 · 側臥單指開始胎動計數", "Lay it flat by the bed · start counting on your side with one finger")
            actionLabel: page.say("开始", "開始", "Start")
            roseAccent: true
        }
        TandriPrimaryActionBanner {
            width: parent.width
            icon: "bolt"
            title: page.say("再记一次上次喂养", "再記一次上次餵養", "Log the last feeding again")
            subtitle: page.say("亲喂左侧 · 18 分钟", "親餵左側 · 18 分鐘", "Left breast · 18 minutes")
            actionLabel: "A word that is far too long"
            enabled: false
        }
        TandriDayRhythmStrip {
            width: parent.width
            title: page.say("24h 喂睡节律", "24h 餵睡節律", "24h feeds and sleep")
            todaySpans: page.night
            todayFeeds: page.feeds
            yesterdaySpans: [{ start: 0, end: 0.24 }, { start: 0.48, end: 0.56 }, { start: 0.9, end: 1.1 }]
            yesterdayFeeds: [0, 0.26, 0.47, 0.7, 1]
            events: [{ at: 0.5, label: page.say("12:00 · 配方奶 · 120 ml", "12:00 · 配方奶 · 120 ml", "12:00 · Formula · 120 ml") }]
            trailing: SectionLink { label: page.say("查看全部", "查看全部", "See all") }
            scrub: 0.51
        }
        TandriDayRhythmStrip {
            width: parent.width
            title: page.say("24h 喂睡节律", "24h 餵睡節律", "24h feeds and sleep")
            todaySpans: page.night
            todayFeeds: page.feeds
            scrub: 1
        }
        TandriDayRhythmStrip {
            width: parent.width
            title: page.say("24h 喂睡节律", "24h 餵睡節律", "24h feeds and sleep")
        }
        TandriSevenDaySparkCard {
            width: parent.width
            title: page.say("近 7 日记录分布", "近 7 日記錄分布", "Records over the last 7 days")
            badge: page.say("12 条", "12 條", "12 records")
            labels: ["02/28", "02/29", "03/01", "03/02", "03/03", "03/04", "03/05"]
            counts: [0, 3, 8, 15, 1, 9, 12]
            highlightIndex: 6
        }
        TandriRadialTimerCard {
            width: parent.width
            title: page.say("正在睡 · 1小时12分", "正在睡 · 1小時12分", "Asleep · 1h 12m")
            badge: page.say("计时中", "計時中", "Running")
            value: page.say("1.2 小时", "1.2 小時", "1.2 hours")
            caption: "13:05"
            description: page.say("入睡 03/05 13:05", "入睡 03/05 13:05", "Asleep since 03/05 13:05")
            actionLabel: page.say("醒了", "醒了", "Awake now")
            progress: 0.8
            active: true
            tappable: true
        }
        TandriRadialTimerCard {
            width: parent.width
            title: page.say("宝宝醒着", "寶寶醒著", "Baby is awake")
            badge: page.say("清醒", "清醒", "Awake")
            value: page.say("宝宝醒着", "寶寶醒著", "Baby is awake")
            caption: page.say("准备小睡", "準備小睡", "Ready for a nap")
            description: page.say("入睡时点一下，醒来再点一下。", "入睡時點一下，醒來再點一下。", "Tap once when your baby falls asleep and again when your baby wakes.")
            actionLabel: page.say("保存中", "儲存中", "Saving")
            busy: true
        }
    }
}
