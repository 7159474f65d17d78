import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import QtTest
import Tandri

Item {
    id: window
    width: 400
    height: 500

    TandriPage {
        id: columnPage
        anchors.fill: parent
        title: "column"
        floatingButton: Item { implicitWidth: 50; implicitHeight: 50 }
        Repeater {
            model: 30
            TapArea { Layout.fillWidth: true; implicitHeight: 60 }
        }
    }
    TandriPage {
        id: listPage
        anchors.fill: parent
        title: "list"
        hasRefresh: true
        list: ListView {
            model: 30
            delegate: TapArea { width: listPage.columnWidth; implicitHeight: 60 }
        }
    }

    TandriPage {
        id: pinnedPage
        anchors.fill: parent
        visible: false
        pinnedBar: Item { implicitHeight: 50 }
        TapArea {
            id: beneath
            Layout.fillWidth: true
            implicitHeight: 900
        }
    }

    SignalSpy { id: refreshes; target: listPage; signalName: "refresh" }
    SignalSpy { id: clicks; target: beneath; signalName: "clicked" }

    TestCase {
        name: "Page"
        when: windowShown

        function test_scrolls_data() {
            return [{ tag: "column", page: columnPage }, { tag: "list", page: listPage }]
        }
        function test_scrolls(data) {
            columnPage.visible = data.page === columnPage
            listPage.visible = data.page === listPage
            data.page.forceActiveFocus()
            const view = findChild(data.page, "scroll")
            const flickable = view.contentItem
            const bar = view.T.ScrollBar.vertical
            keyClick(Qt.Key_Home)
            const top = flickable.contentY
            tryVerify(() => bar.visible)

            mouseWheel(view, 200, 200, 0, -120)
            tryVerify(() => flickable.contentY > top + 30 && !flickable.moving)
            for (const [down, up] of [[Qt.Key_Down, Qt.Key_Up], [Qt.Key_PageDown, Qt.Key_PageUp], [Qt.Key_End, Qt.Key_Home]]) {
                const before = flickable.contentY
                keyClick(down)
                verify(flickable.contentY > before + 30)
                keyClick(up)
                verify(flickable.contentY < before + 1)
            }
            compare(flickable.contentY, top)

            const end = 30 * 60 + 8 + 32 - flickable.height
            keyClick(Qt.Key_End)
            fuzzyCompare(flickable.contentY - top, end, 1)
            data.page.visible = false // while another page covers it
            data.page.visible = true
            fuzzyCompare(flickable.contentY - top, end, 1)
            mousePress(bar, 5, bar.height - 5)
            mouseMove(bar, 5, 0)
            mouseRelease(bar, 5, 0)
            tryVerify(() => flickable.contentY < end / 2)
        }

        function test_staysWhereItIsPressed() {
            columnPage.visible = true
            listPage.visible = false
            columnPage.forceActiveFocus()
            keyClick(Qt.Key_Home)
            const flickable = findChild(columnPage, "scroll").contentItem
            mouseClick(flickable, 200, flickable.height - 3)
            compare(window.Window.activeFocusItem.focusReason, Qt.MouseFocusReason)
            compare(flickable.contentY, 0)
        }

        function test_hidesWhatLiesUnderItsPinnedBar() {
            columnPage.visible = listPage.visible = false
            pinnedPage.visible = true
            const flickable = findChild(pinnedPage, "scroll").contentItem
            mouseClick(flickable, 200, 30)
            compare(clicks.count, 0)
            mouseClick(flickable, 200, 70)
            compare(clicks.count, 1)
            mouseWheel(flickable, 200, 30, 0, -120)
            tryVerify(() => flickable.contentY > 30)
            const finger = touchEvent(flickable)
            finger.press(0, flickable, 200, 30).commit()
            for (let y = 40; y < 200; y += 10, wait(5)) finger.move(0, flickable, 200, y).commit()
            finger.release(0, flickable, 200, 200).commit()
            tryCompare(flickable, "contentY", 0)
            pinnedPage.visible = false
        }

        function test_updatesWhenPulled() {
            columnPage.visible = false
            listPage.visible = true
            listPage.forceActiveFocus()
            keyClick(Qt.Key_Home)
            refreshes.clear()
            keyClick(Qt.Key_F5)
            compare(refreshes.count, 1)
            const finger = touchEvent(listPage)
            finger.press(0, listPage, 200, 100).commit()
            for (let y = 100; y < 340; y += 10, wait(5)) finger.move(0, listPage, 200, y).commit()
            finger.release(0, listPage, 200, 340).commit()
            tryCompare(refreshes, "count", 2)
            tryCompare(listPage.list, "moving", false)
        }

        function test_bringsTheFocusedControlIntoView_data() { return test_scrolls_data() }
        function test_bringsTheFocusedControlIntoView(data) {
            columnPage.visible = data.page === columnPage
            listPage.visible = data.page === listPage
            data.page.forceActiveFocus()
            keyClick(Qt.Key_Home)
            const flickable = findChild(data.page, "scroll").contentItem
            const end = flickable.height - (data.page.floatingButton?.height ?? 0)
            for (let i = 0, last = -1; i < 39; ++i) {
                const back = i >= 20
                wait(0) // keys come from the event loop
                keyClick(back ? Qt.Key_Backtab : Qt.Key_Tab, back ? Qt.ShiftModifier : Qt.NoModifier)
                const focused = window.Window.activeFocusItem
                const y = focused.mapToItem(flickable, 0, 0).y
                verify(y >= 0 && y + focused.height <= end, "control " + i + " at " + y)
                const row = Math.floor((y + flickable.contentY) / 60)
                compare(row, last + (back ? -1 : 1))
                last = row
            }
        }
    }
}
