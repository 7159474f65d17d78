import QtQuick
import Tandri

Rectangle {
    id: page

    // Texts of the home pages, each in the three languages.
    function say(...texts) { return texts[["Noto Sans CJK SC", "Noto Sans CJK TC", "Open Sans"].indexOf(Theme.fontFamily)] }

    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 16
        y: 24
        width: Math.min(parent.width - 32, 720)
        spacing: 20

        StageHero {
            width: parent.width
            eyebrow: page.say("小满，今天也岚栖来", "小滿，今天也岚栖來", "Good to see you, Xiaoman")
            title: page.say("出生第 128 天", "出生第 128 天", "Day 128")
            subtitle: page.say("4 月龄 · 矫正月龄 3 月龄", "4 個月大 · 矯正 3 個月", "4 months old · corrected age 3 months")
            illustration: "assets/illustrations/tandri_daily_journal.png"
            stageSwitch: TandriChip { text: "Pregnancy" }
            hasSettings: true
            stats: HeroStatRow {
                HeroStat {
                    label: page.say("今日喂养", "今日餵養", "Feeds today")
                    value: page.say("6 次", "6 次", "6")
                    detail: page.say("上次左侧 · 2 小时前", "上次左側 · 2 小時前", "Last left · 2 hours ago")
                    tappable: true
                }
                HeroStat {
                    label: page.say("换尿布", "換尿布", "Diapers")
                    value: page.say("4 次", "4 次", "4")
                    tappable: true
                }
                HeroStat {
                    label: page.say("睡眠", "睡眠", "Sleep")
                    value: page.say("11.5 小时", "11.5 小時", "11.5 hours")
                    tappable: true
                }
            }
        }
        StageHero {
            width: parent.width
            tint: "#f7e8ec"
            eyebrow: page.say("早上好，3月5日 周二", "早安，3月5日 週二", "Good morning, Tuesday, 3/5")
            title: page.say("听听宝宝的\n小动静", "聽聽寶寶的\n小動靜", "Listen to your\nbaby's moves")
            subtitle: page.say("填写预产期后，会显示当前孕周。", "填寫預產期後，會顯示目前孕週。", "Add your due date to see how many weeks along you are.")
            illustration: "assets/illustrations/tandri_pregnancy.png"
            hasSettings: true
            stats: HeroStatRow {
                HeroStat {
                    label: page.say("今日胎动", "今日胎動", "Movements today")
                    value: page.say("12 次", "12 次", "12")
                    detail: page.say("计数完成", "計數完成", "Count complete")
                }
                HeroStat {
                    label: page.say("今日次数", "今日次數", "Sessions today")
                    value: page.say("2 次会话", "2 次記錄", "2 sessions")
                    detail: page.say("最近09:20", "最近09:20", "Latest 09:20")
                    tappable: true
                }
            }
        }
        StageHero {
            width: parent.width
            tint: "#faf2dc"
            eyebrow: page.say("那些期待见面的日子", "那些期待見面的日子", "The days of looking forward")
            title: page.say("孕期的每一页", "孕期的每一頁", "Every page of your pregnancy")
            subtitle: page.say("胎动、产检和妈妈照护都在这里。", "胎動、產檢和媽媽照護都在這裡。", "Movements, check-ups and your own care are all here.")
            illustration: "assets/illustrations/tandri_memory_book.png"
        }
        Item {
            width: parent.width
            height: link.height
            SectionLink {
                id: link
                anchors.right: parent.right
                label: page.say("查看全部", "查看全部", "See all")
            }
        }
        QuickActionGrid {
            width: parent.width
            actions: [
                { label: page.say("喂养", "餵養", "Feeding"), subtitle: page.say("建议亲喂右侧", "建議親餵右側", "Try the right side"), icon: "local_cafe", tint: "#f7e8ec", foreground: "#945568" },
                { label: page.say("大小便", "大小便", "Diaper"), subtitle: page.say("4 次", "4 次", "4 today"), icon: "water_drop", tint: "#eaf2ec", foreground: "#4d6b57" },
                { label: page.say("补记睡眠", "補記睡眠", "Add sleep"), icon: "bedtime", tint: "#f3f5f0", foreground: "#4d6b57" },
                { label: page.say("日常护理", "日常護理", "Daily care"), icon: "favorite", tint: "#faf2dc", foreground: "#7a6122" },
                { label: page.say("补充与用药", "補充與用藥", "Supplements"), icon: "pill", tint: "#f7e8ec", foreground: "#945568" },
                { label: page.say("安全睡眠检查", "安全睡眠檢查", "Safe sleep check"), icon: "verified_user", tint: "#eaf2ec", foreground: "#4d6b57" }
            ]
        }
    }
}
