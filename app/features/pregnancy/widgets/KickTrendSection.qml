import QtQuick
import Tandri

// The kicks of the last seven days as a chart, and what the last two weeks say of the baby's rhythm.
Column {
    KickStats { id: stats }

    TandriSectionHeader {
        width: parent.width
        title: qsTr("近 7 天趋势")
    }
    TandriGroup {
        width: parent.width
        padding: 16
        divided: false

        TandriChart {
            width: parent.width
            visible: stats.total > 0
            xFrom: -0.5
            xTo: 6.5
            yTo: stats.top
            leftLabels: stats.grid
            bottomLabels: stats.dates
            bars: stats.bars
            marks: [{ at: 10, text: qsTr("  10次"), color: Theme.palette.secondary, dashes: [6, 4] }]
            description: qsTr("近 7 天趋势")
        }
        EmptyStatsPanel { visible: !stats.total }
    }
    TandriFootnote {
        width: parent.width
        text: qsTr("每日记录次数 · 虚线为 10 次计数参考")
    }

    TandriSectionHeader {
        width: parent.width
        title: qsTr("趋势洞察")
    }
    TandriGroup {
        width: parent.width
        dividerIndent: 16

        Insight {
            title: qsTr("平均到 10 次")
            value: stats.timeToTarget
        }
        Insight {
            title: qsTr("平均力度")
            value: stats.strength
        }
        Insight {
            title: qsTr("常见活跃时段")
            value: stats.activeHours
        }
    }

    component EmptyStatsPanel: Column {
        width: parent.width
        spacing: 8

        BabyIllustration {
            anchors.horizontalCenter: parent.horizontalCenter
            height: 220
            asset: "assets/illustrations/tandri_daily_journal.png"
            semanticLabel: qsTr("还没有统计趋势")
        }
        TandriText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("记录几次后，就能看到宝宝的活跃趋势")
            color: Theme.palette.textMuted
        }
    }

    component Insight: TandriRow {
        id: insight

        property string value

        trailing: TandriText {
            horizontalAlignment: Text.AlignRight
            text: insight.value
            weight: 700
        }
    }
}
