import QtQuick
import QtTest
import Tandri

Item {
    id: page
    width: 400
    height: 1100

    property var heard: []
    Keys.onEscapePressed: heard.push("escape")

    Column {
        id: cards
        width: 400

        StageHero {
            width: parent.width
            title: "title"
            illustration: "assets/illustrations/tandri_pregnancy.png"
            hasSettings: true
            stats: HeroStatRow {
                HeroStat { id: stat; value: "6"; tappable: true; onTap: page.heard.push("stat") }
                HeroStat { id: plain; value: "4"; onTap: page.heard.push("plain") }
            }
        }
        QuickActionGrid {
            id: grid
            width: parent.width
            actions: [{ label: "a", icon: "edit" }, { label: "b", icon: "edit" }, { label: "c", icon: "edit" }]
            onChosen: index => page.heard.push("action " + index)
        }
        TandriSevenDaySparkCard {
            id: spark
            width: parent.width
            labels: ["1", "2", "3", "4", "5", "6", "7"]
            counts: [0, 1, 10, 0, 0, 0, 0]
            onChosen: index => page.heard.push("day " + index)
        }
        TandriRadialTimerCard {
            id: timer
            width: parent.width
            tappable: true
            onTap: page.heard.push("card")
            onAction: page.heard.push("awake")
        }
        TandriPrimaryActionBanner {
            id: banner
            width: parent.width
            icon: "bolt"
            onTap: page.heard.push("banner")
        }
        TandriDayRhythmStrip {
            id: strip
            width: parent.width
            events: [{ at: 0.25, label: "feed" }, { at: 0.5, end: 0.6, label: "nap" }]
        }
    }

    TestCase {
        name: "HomeCards"
        when: windowShown

        readonly property Item scrubber: findChild(strip, "scrubber")

        function init() {
            page.heard = []
            strip.scrub = -1
            timer.busy = false
            banner.enabled = true
        }

        function test_taps() {
            mouseClick(stat)
            mouseClick(plain)
            mouseClick(grid, 300, 20)
            mouseClick(spark, 15 + 370 / 7 * 2.5, spark.height - 30)
            mouseClick(timer, 50, timer.height / 2)
            mouseClick(timer, 200, timer.height - 30)
            mouseClick(banner)
            compare(page.heard, ["stat", "action 1", "day 2", "card", "awake", "banner"])
        }

        function test_busyOrDisabledHearNothing() {
            timer.busy = true
            banner.enabled = false
            mouseClick(timer, 200, timer.height - 30)
            mouseClick(banner)
            compare(page.heard, [])
        }

        function test_hiddenPageKeepsItsHeight() {
            const height = cards.height
            verify(height > 600)
            cards.visible = false
            wait(20)
            compare(cards.height, height)
            cards.visible = true
        }

        function test_quickActionsFlow() {
            const widths = [[459, 224.5], [460, 440 / 3]]
            for (const [width, tile] of widths) {
                grid.width = width
                waitForRendering(grid)
                fuzzyCompare(grid.children[0].width, tile, 1)
            }
            grid.width = 400
        }

        function test_focusOutlivesNewTexts() {
            mouseClick(grid, 300, 20)
            const tile = page.Window.activeFocusItem
            grid.actions = grid.actions.map(action => ({ label: action.label + "!", icon: "edit" }))
            compare(page.Window.activeFocusItem, tile)
            compare(tile.text, "b!")
        }

        function test_scrubWithMouse() {
            mousePress(scrubber, scrubber.width / 4)
            compare(strip.found, "feed")
            mouseMove(scrubber, scrubber.width * 2)
            compare(strip.scrub, 1)
            compare(strip.found, "23:59 · 无记录")
            mouseMove(scrubber, -50)
            compare(strip.scrub, 0)
            mouseRelease(scrubber)
            waitForRendering(page) // the pill finds its place
            mouseClick(findChild(strip, "pill"))
            verify(strip.scrub < 0)
        }

        function test_scrubWithKeys() {
            scrubber.forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Escape) // nothing to end here: it is the page's
            keyClick(Qt.Key_Left)
            compare(strip.found, "nap") // begins at the latest event
            for (let i = 0; i < 12; ++i) keyClick(Qt.Key_Left)
            compare(strip.found, "09:00 · 无记录")
            keyClick(Qt.Key_Right)
            compare(strip.found, "09:15 · 无记录")
            keyClick(Qt.Key_Escape)
            verify(strip.scrub < 0)
            compare(page.heard, ["escape"])
        }

        function test_labels_data() {
            return [
                { at: 0.534, label: "feed" }, { at: 0.536, label: "12:52 · -" }, // 0.035 around a moment
                { at: 0.386, label: "sleep" }, { at: 0.464, label: "sleep" }, // 0.015 around what lasts
                { at: 0.384, label: "09:13 · -" }, { at: 0.466, label: "feed" },
                { at: 0.7, label: "first" }, { at: 0, label: "00:00 · -" }, { at: 1, label: "23:59 · -" },
                { at: 0.856, label: "bottle" }, { at: 0.84, label: "nap" }, // fed when it wakes
                { at: 0.82, label: "asleep" }, { at: 0.805, label: "nap" } // and while it sleeps
            ]
        }
        function test_labels(row) {
            const events = [
                { at: 0.4, end: 0.45, label: "sleep" }, { at: 0.5, label: "feed" },
                { at: 0.7, label: "first" }, { at: 0.7, label: "second" },
                { at: 0.8, end: 0.85, label: "nap" }, { at: 0.82, label: "asleep" }, { at: 0.856, label: "bottle" }
            ]
            compare(DayRhythm.labelAt(row.at, events, "-"), row.label)
        }
    }
}
