import QtQuick
import QtTest
import Tandri

Item {
    width: 300
    height: 300

    SignalSpy {
        id: clicks
        target: button
        signalName: "clicked"
    }
    TandriKeyboardFrame {
        anchors.fill: parent

        TandriTextField {
            id: field
            width: 300
            label: "名字"
        }
        TandriPage {
            id: page
            y: 150
            width: 300
            height: 150
            titleBar: false
            MouseArea {
                id: button
                implicitWidth: 100
                implicitHeight: 50
            }
            Item { implicitHeight: 400 }
        }
    }

    TestCase {
        name: "KeyboardFrame"
        when: windowShown

        function init() {
            clicks.clear()
            mouseClick(field, 100, 50)
            verify(field.activeFocus)
        }

        function test_pressOutsideLeavesTheField() {
            mouseClick(button)
            verify(!field.activeFocus)
            compare(clicks.count, 1)
        }
        function test_pressOnItsLabelOrAScrollBarKeepsIt() {
            mouseClick(field, 10, 5)
            verify(field.activeFocus)
            mouseClick(page, 295, 30)
            verify(field.activeFocus)
        }
    }
}
