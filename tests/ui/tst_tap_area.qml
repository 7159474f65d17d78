import QtQuick
import QtTest
import Tandri

Item {
    id: root

    property int bodies: 0

    width: 200
    height: 100

    SteadyClicks {}

    SignalSpy {
        id: clicks
        target: area
        signalName: "clicked"
    }
    TapArea {
        id: area
        width: 100
        height: 50
    }

    Flickable {
        id: page
        x: 100
        width: 100
        height: 100
        contentHeight: 400
        TapArea { id: row; width: 100; height: 80 }
    }
    FoldingRow {
        id: devices
        y: 50
        width: 100
        title: "Devices"
        body: Item {
            height: 10
            Component.onCompleted: ++root.bodies
        }
    }
    SignalSpy { id: rowClicks; target: row; signalName: "clicked" }

    TestCase {
        name: "TapArea"
        when: windowShown

        function init() {
            page.contentY = 0
            clicks.clear()
            rowClicks.clear()
        }

        function test_mouseAndKeyboard() {
            mouseClick(area)
            area.forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Return)
            keyClick(Qt.Key_Enter)
            keyClick(Qt.Key_Space)
            compare(clicks.count, 4)
            area.enabled = false
            mouseClick(area)
            compare(clicks.count, 4)
        }

        function test_aDoubleClickUnfoldsARow() {
            mouseDoubleClickSequence(devices, 50, 20)
            verify(devices.open)
            wait(Application.styleHints.mouseDoubleClickInterval)
            mouseClick(devices, 50, 20)
            verify(!devices.open)
        }

        function test_theBodyOfARowOutlastsACoveredWindow() {
            devices.open = true
            const made = root.bodies
            root.visible = false
            root.visible = true
            compare(root.bodies, made)
            devices.open = false
        }

        function test_aColourOfItsOwnStaysUnderTheMouse() {
            area.color = "#ff0000"
            verify(area.hoverColor.r > 0.9 && area.hoverColor.a === 1)
            verify(area.pressColor.r > 0.85 && area.pressColor.a === 1)
        }

        function test_aSlipOfTheMouseIsAClick() {
            mousePress(page, 50, 50)
            for (let y = 50; y >= 30; y -= 5) mouseMove(page, 50, y)
            mouseRelease(page, 50, 30)
            compare(rowClicks.count, 1)
            const finger = touchEvent(page)
            finger.press(0, page, 50, 70).commit()
            for (let y = 70; y >= 10; y -= 5, wait(5)) finger.move(0, page, 50, y).commit()
            verify(page.contentY > 0)
            finger.release(0, page, 50, 10).commit()
            compare(rowClicks.count, 1)
        }

        function test_aClickRightAfterTheWheelCounts() {
            page.contentY = 40
            for (let notch = 0; notch < 3; ++notch) mouseWheel(page, 50, 50, 0, 120)
            tryVerify(() => page.contentY < 0)
            mouseClick(page, 50, 78)
            compare(page.contentY, 0) // where it was aimed at, and not where the page bounced to
            compare(rowClicks.count, 1)
            for (let notch = 0; notch < 3; ++notch) mouseWheel(page, 50, 50, 0, -120)
            tryVerify(() => page.contentY > 10)
            mouseClick(page, 50, 5)
            compare(rowClicks.count, 2)
            mouseWheel(page, 50, 50, 0, -120)
            tryVerify(() => page.moving)
            mouseClick(area)
            verify(page.moving)
        }

        function test_disabledForAMoment() {
            area.forceActiveFocus(Qt.TabFocusReason)
            area.enabled = false
            verify(!area.visualFocus)
            area.enabled = true
            verify(area.visualFocus)
            area.focus = false
        }
    }
}
