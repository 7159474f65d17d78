import QtQuick
import QtTest
import Tandri

Item {
    width: 200
    height: 100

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

    TestCase {
        name: "TapArea"
        when: windowShown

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

        function test_aColourOfItsOwnStaysUnderTheMouse() {
            area.color = "#ff0000"
            verify(area.hoverColor.r > 0.9 && area.hoverColor.a === 1)
            verify(area.pressColor.r > 0.85 && area.pressColor.a === 1)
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
