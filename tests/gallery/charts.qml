import QtQuick
import Tandri

Rectangle {
    id: page

    readonly property bool english: Theme.fontFamily === "Open Sans"

    // An estimated weight that follows its curve.
    function grams(week, factor) { return factor * Math.exp(0.578 + 0.332 * week - 0.00354 * week * week) }
    function curve(factor) { return Array.from({ length: 23 }, (_, i) => ({ x: 19 + i, y: grams(19 + i, factor) })) }
    function exams(...weeks) {
        return weeks.map((week, i) => {
            const value = Math.round(grams(week, 1 + 0.05 * Math.sin(i * 2)))
            return { x: week, y: value, tip: value + "g" }
        })
    }

    implicitHeight: column.height + 48
    color: Theme.palette.background

    component Card: TandriGroup {
        width: parent.width
        padding: 16
    }

    Timer {
        interval: 1
        running: true
        onTriggered: [weights, days, times].forEach((chart, i) => chart.current = [6, 5, 2][i])
    }
    Column {
        id: column
        x: 16
        y: 24
        width: Math.min(parent.width - 32, 720)
        spacing: 20

        Card {
            TandriChart {
                id: weights
                width: parent.width
                height: 230
                xFrom: 19.5
                xTo: 40.5
                yFrom: 0
                yTo: 4600
                leftLabels: Array.from({ length: 10 }, (_, i) => ({ at: i * 500, text: String(i * 500) }))
                bottomLabels: [20, 26, 32, 38].map(week => ({ at: week, text: week + "w" }))
                lines: [
                    { points: page.exams(20, 22.4, 26, 30.1, 33, 36.5, 40), color: Theme.palette.primary, width: 3.5, dots: true, filled: true },
                    { points: page.curve(0.87), color: Theme.palette.tertiary, width: 1.6, dashes: [7, 5] },
                    { points: page.curve(1), color: Theme.palette.secondary, width: 1.6, dashes: [2, 4] },
                    { points: page.curve(1.13), color: Theme.palette.tertiary, width: 1.6, dashes: [7, 5] }
                ]
            }
        }
        Card {
            TandriChart {
                width: parent.width
                height: 230
                xFrom: 29
                xTo: 31
                yFrom: 60
                yTo: 90
                leftLabels: [60, 65, 70, 75, 80, 85, 90].map(value => ({ at: value, text: String(value) }))
                bottomLabels: [29, 30, 31].map(week => ({ at: week, text: week + "w" }))
                lines: [{ points: [{ x: 30, y: 76, tip: "76mm" }], color: Theme.palette.primary, width: 3.5, dots: true, filled: true }]
            }
        }
        Card {
            TandriChart {
                id: days
                width: parent.width
                xFrom: -0.5
                xTo: 6.5
                yTo: 21.6
                leftLabels: [0, 5, 10, 15, 20].map(at => ({ at }))
                bottomLabels: Array.from({ length: 7 }, (_, i) => ({ at: i, text: "12/" + (i + 25) }))
                bars: [4, 10, 0, 18, 1, 9, 14].map((y, x) => ({ x, y, tip: String(y), color: y < 10 ? Theme.palette.primary : Theme.palette.secondary }))
                marks: [{ at: 10, text: page.english ? "10 kicks" : "10次", color: Theme.palette.secondary, dashes: [6, 4] }]
            }
        }
        Card {
            TandriChart {
                id: times
                width: parent.width
                height: 218
                xTo: 212
                yFrom: 3.1
                yTo: 9.4
                verticalGrid: true
                leftLabels: [4, 5, 6, 7, 8, 9].map(value => ({ at: value, text: String(value) }))
                bottomLabels: [{ at: 0, text: "25/11/03" }, { at: 212, text: "26/06/03" }]
                lines: [{
                    points: [[0, 3.4], [6, 3.2], [31, 4.35], [60, 5.5], [93, 6.3], [150, 7.6], [212, 8.4]]
                        .map(([x, y]) => ({ x, y, tip: "03/05 08:12:00\n" + y + " kg" })),
                    color: Theme.palette.primary, dots: true
                }]
            }
        }
    }
}
