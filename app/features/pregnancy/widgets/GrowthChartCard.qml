import QtQuick
import Tandri

// The curve of one measure over the weeks of pregnancy.
TandriGroup {
    id: root

    required property GrowthScreenState screen

    readonly property growthChart chart: screen.chart
    readonly property bool drawn: chart.points.length > 0

    padding: 16
    divided: false

    PillChoices {
        width: parent.width
        options: root.screen.metrics
        selected: root.screen.metric
        onChosen: metric => root.screen.metric = metric
    }
    GrowthEmptyNote {
        width: parent.width
        visible: !root.drawn
        text: AppText.fill(qsTr("保存 {0} 后即可生成趋势线"), [root.screen.metricLabel])
    }
    TandriChart {
        width: parent.width
        height: 230 * Math.max(1, Theme.textFactor)
        visible: root.drawn
        description: AppText.fill(qsTr("{0} 趋势图"), [root.screen.metricLabel])
        xFrom: root.chart.xFrom
        xTo: root.chart.xTo
        yFrom: root.chart.yFrom
        yTo: root.chart.yTo
        leftLabels: root.chart.leftLabels
        bottomLabels: root.chart.bottomLabels
        lines: [
            { points: root.chart.points, color: Theme.palette.primary, width: 3.5, dots: true, filled: true },
            { points: root.chart.p10, color: Theme.palette.tertiary, width: 1.6, dashes: [7, 5] },
            { points: root.chart.p90, color: Theme.palette.tertiary, width: 1.6, dashes: [7, 5] },
            { points: root.chart.p50, color: Theme.palette.secondary, width: 1.6, dashes: [2, 4] }
        ]
    }
    TandriText {
        width: parent.width
        above: 12
        visible: root.drawn && root.screen.metric === "efw"
        text: qsTr("EFW 参考线：赭黄长虚线 P10 / P90，绿色短虚线 P50。具体解读以产检医生为准。")
        size: 12
        lineFactor: 1.6
        color: Theme.palette.textMuted
    }
}
