import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import QtTest
import Tandri

Item {
    id: page
    width: 400
    height: 400

    property var pressed: []

    TandriFilledButton {
        id: save
        text: "保存"
        onClicked: page.pressed.push("save")
    }
    ColumnLayout {
        y: 60
        width: 200
        TandriOutlinedButton {
            id: wide
            expands: true
            text: "宽"
        }
        TandriOutlinedButton {
            id: longLabel
            text: "A label that is far too long for a column of only two hundred pixels"
        }
    }
    TandriIconButton {
        id: iconButton
        x: 300
        iconSize: 32
        icon.name: "search"
        tooltip: "搜索"
    }
    TandriInputIconButton {
        id: inputButton
        x: 300
        y: 200
        icon.name: "visibility"
        tooltip: "显示密码"
        onClicked: page.pressed.push("input")
    }
    TextEdit { id: note }

    TestCase {
        name: "Buttons"
        when: windowShown

        function init() {
            page.pressed = []
            save.enabled = true
        }

        function test_keysAndMouse() {
            save.forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Return)
            keyClick(Qt.Key_Space)
            mouseClick(save)
            save.enabled = false
            mouseClick(save)
            compare(page.pressed, ["save", "save", "save"])
        }

        function test_sizes() {
            compare(save.height, 45)
            compare(save.width, save.implicitWidth)
            compare(wide.width, 200)
            compare(longLabel.width, 200)
            verify(longLabel.height > 60, "the label wraps and the button grows")
            compare([iconButton.width, iconButton.height], [48, 48])
        }

        function test_formInDialog() {
            const outside = save.implicitHeight
            save.dialogAction = true
            compare(save.implicitHeight, 52)
            save.dialogAction = false
            compare(save.implicitHeight, outside)
        }

        function test_inputButtonReachesBeyondItsPlace() {
            compare([inputButton.width, inputButton.height], [32, 20])
            mouseClick(inputButton, 16, -9)
            mouseClick(inputButton, 16, -14)
            compare(page.pressed, ["input"])
        }

        function test_tooltip() {
            const tooltip = () => T.Overlay.overlay.childAt(iconButton.x + 24, iconButton.height + 10)
            mouseMove(iconButton, 5, 5)
            tryVerify(() => tooltip() !== null)
            mouseMove(page, 390, 390)
            tryVerify(() => tooltip() === null)
            iconButton.forceActiveFocus(Qt.TabFocusReason)
            tryVerify(() => tooltip() !== null)
            iconButton.visible = false // by what it does, for example
            tryVerify(() => tooltip() === null)
            iconButton.visible = true
            save.forceActiveFocus()
            mouseMove(iconButton, 5, 5)
            mouseClick(iconButton, 5, 5)
            wait(700)
            compare(tooltip(), null) // it would cover what was asked for
            mouseMove(page, 390, 390)
            save.forceActiveFocus()
            iconButton.forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Space)
            save.forceActiveFocus()
            tryVerify(() => tooltip() === null)
            mouseMove(iconButton, 5, 5)
            tryVerify(() => tooltip() !== null)
            note.forceActiveFocus()
            keyClick("a")
            tryVerify(() => tooltip() === null) // it would cover what is being written
        }
    }
}
