import QtQuick
import Tandri

// One metric over time: the newest value, the one before it, and the curve.
TandriGroup {
    id: root

    required property ParentingGrowthScreenState screen

    readonly property measurementTrend trend: screen.trend
    readonly property real textFactor: Math.max(1, Math.min(2, Theme.textFactor))

    padding: 16
    divided: false

    PillChoices {
        width: parent.width
        options: root.screen.metrics
        selected: root.screen.metric
        onChosen: metric => root.screen.metric = metric
    }
    PillChoices {
        width: parent.width
        options: root.screen.windows
        selected: root.screen.window
        accent: Theme.palette.secondary
        selectedFill: Theme.palette.secondarySoft
        onChosen: window => root.screen.window = window
    }

    Column {
        width: parent.width
        visible: !root.trend.value
        topPadding: 12
        spacing: 12

        TandriIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "straighten"
            size: 32
            color: Theme.palette.textMuted
        }
        TandriText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: AppText.fill(root.trend.total ? qsTr("这段时间还没有{0}记录") : qsTr("还没有{0}记录"), [root.trend.name])
            color: Theme.palette.textMuted
        }
        TandriOutlinedButton {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(implicitWidth, parent.width)
            text: root.trend.total ? qsTr("查看全部测量") : AppText.fill(qsTr("记录{0}"), [root.trend.name])
            onClicked: root.trend.total ? root.screen.showAllTime() : root.screen.addMeasurement()
        }
    }

    TandriText {
        width: parent.width
        visible: text
        text: root.trend.value
        size: 28
        weight: 800
        lineFactor: 1.3
    }
    TandriText {
        width: parent.width
        visible: text
        text: root.trend.latest
        size: 12.5
        color: Theme.palette.textMuted
    }
    TandriText {
        width: parent.width
        visible: text
        text: root.trend.previous
        size: 12.5
        color: Theme.palette.textMuted
    }
    Item { width: 1; height: 14; visible: root.trend.drawn }
    TandriChart {
        width: parent.width
        height: 190 + 28 * root.textFactor
        visible: root.trend.drawn
        description: AppText.fill(qsTr("{0}趋势，共 {1} 条，下方有完整文字记录"), [root.trend.name, root.trend.points.length])
        xTo: root.trend.xTo
        yFrom: root.trend.yFrom
        yTo: root.trend.yTo
        leftLabels: root.trend.leftLabels
        bottomLabels: root.trend.bottomLabels
        verticalGrid: true
        lines: [{ points: root.trend.points, color: Theme.palette.primary, width: 3, dots: true }]
    }
    TandriText {
        width: parent.width
        above: 10
        visible: root.trend.value
        text: root.trend.drawn ? qsTr("点按曲线查看时间与数值。")
            : root.trend.previous ? qsTr("这些记录在同一时刻，可在下方逐条查看。")
            : qsTr("再记录一次，就能看到变化曲线。")
        size: 12
        lineFactor: 1.6
        color: Theme.palette.textMuted
    }
}
