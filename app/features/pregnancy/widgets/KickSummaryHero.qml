import Tandri

// The kicks of the last seven days in three figures.
TandriCompactHeader {
    KickStats { id: stats }

    eyebrow: stats.latest
    title: qsTr("近 7 天胎动概况")
    subtitle: qsTr("和自己的往常比较，不和别人比较。")
    cardColor: Theme.palette.primarySoft
    footer: HeroStatRow {
        HeroStat {
            label: qsTr("7天总计")
            value: AppText.fill(qsTr("{0} 次"), [stats.total])
        }
        HeroStat {
            label: qsTr("完成目标")
            value: AppText.fill(qsTr("{0} / 7 天"), [stats.goalDays])
        }
        HeroStat {
            label: qsTr("日均胎动")
            value: AppText.fill(qsTr("{0} 次"), [stats.daily])
        }
    }
}
