import QtQuick
import QtTest
import Tandri

// A control reports what the user wants and shows what the model says.
Item {
    id: root
    width: 400
    height: 700

    property var heard: []
    function hear(value: var) { heard = heard.concat([value]) }

    Column {
        width: parent.width

        TandriCheckboxListTile { id: box; width: parent.width; title: "box"; onChanged: value => root.hear(value) }
        TandriSwitchListTile { id: lever; width: parent.width; title: "switch"; value: true; onChanged: value => root.hear(value) }
        TandriRadioListTile { id: one; width: parent.width; title: "one"; value: 1; groupValue: 2; onChanged: value => root.hear(value) }
        TandriRadioListTile { id: two; width: parent.width; title: "two"; value: 2; groupValue: 2; onChanged: value => root.hear(value) }
        TandriSegmentedButton {
            id: segments
            width: parent.width
            selected: "b"
            options: [{ value: "a", label: "a" }, { value: "b", label: "b" }, { value: "c", label: "c", enabled: false }, { value: "d", label: "d" }]
            onChosen: selected => root.hear(selected)
        }
        PillChoices {
            id: pills
            width: parent.width
            options: [{ value: null, label: "all" }, { value: 0, label: "zero" }]
            onChosen: value => root.hear(value)
        }
        TandriSlider {
            id: slider
            width: parent.width
            value: 0.5
            onChangeStart: root.hear("start")
            onChanged: value => root.hear(value)
            onChangeEnd: root.hear("end")
        }
    }

    TestCase {
        name: "Choices"
        when: windowShown

        function init() { root.heard = [] }

        function test_aTileIsTappedAnywhereAndOnlyReports() {
            mouseClick(box, 395, 2)
            mouseClick(lever)
            mouseClick(one, 300, 20)
            mouseClick(two)
            compare(root.heard, [true, false, 1])
            verify(!box.value && lever.value)
            box.indeterminate = true
            mouseClick(box)
            compare(root.heard[3], true)
        }

        function test_aDoubleClickOnATileIsOneTap() {
            mouseDoubleClickSequence(box)
            mouseDoubleClickSequence(lever)
            compare(root.heard, [true, false])
        }

        function test_keys() {
            box.forceActiveFocus()
            keyClick(Qt.Key_Space)
            keyClick(Qt.Key_Return)
            lever.forceActiveFocus()
            keyClick(Qt.Key_Tab)
            verify(two.activeFocus) // the chosen one
            keyClick(Qt.Key_Up)
            verify(one.activeFocus)
            compare(root.heard, [true, true, 1])
        }

        function test_chipsAreOneTabStopWithArrowsInside() {
            two.forceActiveFocus()
            keyClick(Qt.Key_Tab)
            keyClick(Qt.Key_Right)
            keyClick(Qt.Key_Space)
            keyClick(Qt.Key_Left)
            keyClick(Qt.Key_Enter)
            keyClick(Qt.Key_Tab)
            keyClick(Qt.Key_Space)
            compare(root.heard, ["d", "b", null])
            compare(segments.selected, "b")
        }

        function test_severalSegmentsCanBeChosen() {
            segments.multiple = true
            segments.selected = ["b"]
            mouseClick(segments.children[0])
            mouseClick(segments.children[1])
            compare(root.heard, [["b", "a"], []])
            segments.selected = "b"
            segments.multiple = false
        }

        function test_pillsCanBeLetGo() {
            const zero = pills.children[1]
            pills.selected = 0
            mouseClick(zero)
            pills.allowDeselect = true
            mouseClick(zero)
            compare(root.heard, [0, undefined])
            verify(zero.selected && !pills.children[0].selected)
        }

        function test_onlyTheThumbFollowsTheHand() {
            mousePress(slider, 200, 14)
            mouseMove(slider, 300, 14)
            compare(root.heard.length, 2)
            verify(root.heard[1] > 0.7)
            mouseRelease(slider, 300, 14)
            compare(root.heard[2], "end")
            root.heard = []
            keyClick(Qt.Key_Right)
            keyClick(Qt.Key_Right)
            compare(root.heard.map(String), ["start", "0.6", "end", "start", "0.6", "end"])
        }
    }
}
