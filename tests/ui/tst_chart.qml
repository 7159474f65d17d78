import QtQuick
import QtTest
import Tandri

Item {
    id: page
    width: 400
    height: 300

    TandriChart {
        id: chart
        width: 300
        xTo: 10
        yTo: 100
        description: "weights"
    }

    TestCase {
        name: "Chart"
        when: windowShown

        readonly property Item plot: findChild(chart, "plot")
        readonly property Item tip: findChild(chart, "tip")

        function show(points) {
            chart.lines = [{ points: [{ x: -1, y: 5, tip: "before" }, { x: 5, y: NaN, tip: "none" }, { x: 6, y: 101, tip: "above" }]
                .concat(points.map(([x, y]) => ({ x, y, tip: x + " " + y }))) }, { points: [{ x: 3, y: 50 }] }]
            verify(waitForItemPolished(plot))
        }

        function init() {
            chart.focus = false
            show([[8, 100], [2, 0], [2, 60], [4, 30]])
        }

        function test_keysWalkThroughWhatIsSeen() {
            keyClick(Qt.Key_Tab)
            verify(chart.activeFocus)
            const found = [Qt.Key_Left, Qt.Key_Left, Qt.Key_Home, Qt.Key_Left, Qt.Key_Right, Qt.Key_End, Qt.Key_Right, Qt.Key_Escape].map(key => {
                keyClick(key)
                return chart.Accessible.description
            })
            compare(found, ["8 100", "4 30", "2 0", "2 0", "2 60", "8 100", "8 100", ""])
            keyClick(Qt.Key_Left)
            chart.focus = false
            compare(chart.Accessible.description, "")
        }

        function test_theMouseFindsTheNearest() {
            const at = (x, y) => [plot.area.x + plot.area.width * x / 10, plot.area.y + plot.area.height * (1 - y / 100)]
            for (const [x, y, expected] of [[2.1, 50, "2 60"], [2.1, 10, "2 0"], [3.5, 100, "4 30"], [10, 0, "8 100"]]) {
                mouseMove(chart, ...at(x, y))
                compare(tip.Accessible.name, expected)
                verify(tip.visible)
                verify(tip.x >= 0 && tip.x + tip.width <= chart.width && tip.y >= 0 && tip.y + tip.height <= chart.height)
            }
            mouseMove(page, 390, 290)
            verify(!tip.visible)
        }

        function test_aTouchLeavesItsTip() {
            touchEvent(chart).press(0, chart, 20, 20).commit().release(0, chart, 20, 20).commit()
            compare(tip.Accessible.name, "2 60")
            touchEvent(chart).press(0, chart, 290, 20).commit().release(0, chart, 290, 20).commit()
            compare(tip.Accessible.name, "8 100")
        }

        function test_withoutPointsThereIsNoStop() {
            chart.lines = []
            verify(waitForItemPolished(plot))
            compare(chart.focusPolicy, Qt.NoFocus)
        }
    }
}
