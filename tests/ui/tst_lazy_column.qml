import QtQuick
import QtQuick.Layouts
import QtTest
import Tandri

Item {
    id: window
    width: 400
    height: 600

    ListModel { id: numbers }

    TandriPage {
        id: page
        anchors.fill: parent
        title: "long"

        TapArea {
            id: before
            Layout.fillWidth: true
            implicitHeight: 150
        }
        LazyColumn {
            id: list
            Layout.fillWidth: true
            model: numbers
            delegate: TapArea {
                required property int number
                text: number
                implicitHeight: (40 + number * 7 % 90) * (400 / width)
            }
        }
        TapArea {
            id: after
            Layout.fillWidth: true
            implicitHeight: 50
        }
    }

    TestCase {
        name: "LazyColumn"
        when: windowShown

        property Flickable view

        function init() {
            window.width = 400
            numbers.clear()
            for (let i = 0; i < 10000; ++i) numbers.append({ number: i })
            view = findChild(page, "scroll").contentItem
            page.forceActiveFocus()
            view.contentY = 0
            waitForRendering(page)
        }

        function rows() { return list.children }
        function row(number) { return Array.from(rows()).find(row => row.number === number) ?? null }
        function topOf(row) { return row.mapToItem(page, 0, 0).y }
        function rowAt(y) { return Array.from(rows()).find(row => topOf(row) <= y && topOf(row) + row.height > y) ?? null }

        // Everything in view exists, one under the other.
        function verifyFilled() {
            const bar = view.mapToItem(page, 0, 0).y
            const shown = Array.from(rows()).filter(row => topOf(row) + row.height > bar && topOf(row) < 600).sort((a, b) => a.y - b.y)
            verify(shown.length > 0)
            for (let i = 1; i < shown.length; ++i)
                fuzzyCompare(shown[i].y, shown[i - 1].y + shown[i - 1].height, 1)
            verify(topOf(shown[0]) <= Math.max(bar, topOf(list)) + 1)
            const last = shown[shown.length - 1]
            verify(topOf(last) + last.height > 599 || last.number === 9999)
        }

        function test_onlyRowsNearTheViewExist() {
            verify(rows().length < 15)
            compare(topOf(row(0)), topOf(before) + 150)
            verifyFilled()
            for (const y of [300, 900, 4000, 4500, 200000, 199000, 50]) {
                view.contentY = y
                waitForRendering(page)
                verifyFilled()
                verify(rows().length < 40)
            }
        }

        function test_whatIsAboveShrinks() {
            before.implicitHeight = 20
            tryVerify(() => topOf(list) === topOf(before) + 20)
            waitForRendering(page)
            verifyFilled()
            before.implicitHeight = 150
        }

        function test_endAndHome() {
            keyClick(Qt.Key_End)
            tryVerify(() => view.atYEnd && row(9999))
            waitForRendering(page)
            verifyFilled()
            fuzzyCompare(topOf(after) + 50 + 32, 600, 1)
            wait(250) // it comes to rest
            fuzzyCompare(topOf(after) + 50 + 32, 600, 1)
            verifyFilled()
            keyClick(Qt.Key_Home)
            waitForRendering(page)
            compare(view.contentY, 0)
            compare(topOf(row(0)), topOf(before) + 150)
        }

        function test_whatIsInViewKeepsItsPlace() {
            view.contentY = 12000
            waitForRendering(page)
            const seen = rowAt(300), place = topOf(seen)
            const stays = () => {
                waitForRendering(page)
                fuzzyCompare(topOf(seen), place, 0.5)
                wait(250)
                fuzzyCompare(topOf(seen), place, 0.5)
                verifyFilled()
            }
            numbers.insert(0, [{ number: -2 }, { number: -1 }])
            stays()
            numbers.remove(5, 100)
            stays()
            numbers.move(0, 20, 3)
            stays()
            while (view.contentY > 170) { // up to the top, through rows never seen
                const seen = rowAt(300), place = topOf(seen)
                view.contentY -= 170
                waitForRendering(page)
                fuzzyCompare(topOf(seen), place + 170, 1)
                verifyFilled()
            }
            view.contentY = 0
            waitForRendering(page)
            compare(row(numbers.get(0).number).y, 0)
        }

        function test_widthChangesHeights() {
            view.contentY = 12000
            waitForRendering(page)
            window.width = 300
            waitForRendering(page)
            verifyFilled()
        }

        function test_tabReachesEveryRow() {
            after.forceActiveFocus(Qt.BacktabFocusReason) // the list has only just come
            keyClick(Qt.Key_Backtab)
            compare(window.Window.activeFocusItem.number, 9999)
            before.forceActiveFocus(Qt.TabFocusReason)
            for (let i = 0; i < 60; ++i) {
                keyClick(Qt.Key_Tab)
                compare(window.Window.activeFocusItem.number, i)
            }
            waitForRendering(page)
            const focused = window.Window.activeFocusItem
            verify(topOf(focused) > 0 && topOf(focused) < 600)
            view.contentY = 200000
            waitForRendering(page)
            verify(focused.activeFocus)
            keyClick(Qt.Key_Backtab)
            compare(window.Window.activeFocusItem.number, 58)
        }

        function test_focusPassesToANeighbour() {
            row(0).forceActiveFocus(Qt.TabFocusReason)
            numbers.remove(0)
            compare(window.Window.activeFocusItem.number, 1)
            verify(window.Window.activeFocusItem.visualFocus)
            numbers.remove(0, 5000)
            compare(window.Window.activeFocusItem.number, 5001)
            verify(rows().length < 40)
            tryVerify(() => row(9999))
            row(9999).forceActiveFocus(Qt.TabFocusReason)
            numbers.remove(2, 4997)
            compare(window.Window.activeFocusItem.number, 5002)
            numbers.remove(0)
            waitForRendering(page)
            numbers.remove(0)
            tryCompare(numbers, "count", 0)
            waitForRendering(page)
            compare(list.height, 0)
        }

        function test_hiddenAtFirst() {
            page.visible = false
            numbers.clear()
            for (let i = 0; i < 50; ++i) numbers.append({ number: i })
            wait(50)
            compare(rows().length, 0)
            page.visible = true
            waitForRendering(page)
            verifyFilled()
        }
    }
}
