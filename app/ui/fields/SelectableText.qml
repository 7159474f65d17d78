pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Tandri

// A text to be read, of which the user can select and copy any part. The arrow keys scroll the page, as in any
// text; with Shift they select. Items placed in it stand above the text and leave it the rest.
T.TextArea {
    id: root

    property real size: 14

    readOnly: true
    wrapMode: TextEdit.Wrap
    textFormat: TextEdit.PlainText
    selectByMouse: false // until a mouse comes: else the first flick of a finger would not scroll the page
    color: Theme.palette.text
    selectionColor: Qt.alpha(Theme.palette.primary, 0.3)
    selectedTextColor: color
    font.family: Theme.fontFamily
    font.hintingPreference: Font.PreferNoHinting // hinting makes some sizes bold
    font.pointSize: Theme.points(size * Theme.textFactor)
    font.weight: 410
    implicitHeight: contentHeight
    activeFocusOnTab: true
    Accessible.readOnly: true
    Accessible.editable: false // else a screen keyboard comes up for it
    Accessible.multiLine: true
    Accessible.description: getText(0, length) // read out at once: no caret moves through the lines

    onPressed: focusReason = Qt.MouseFocusReason // what is pressed stays under the mouse
    Keys.onPressed: event => {
        selectByKeyboard = event.modifiers & Qt.ShiftModifier
        if (selectByKeyboard) focusReason = Qt.OtherFocusReason // the page follows the selection
        event.accepted = event.key === Qt.Key_Menu || event.key === Qt.Key_F10 && selectByKeyboard
        if (event.accepted) menu.createObject(root, { x: cursorRectangle.x, y: cursorRectangle.y + cursorRectangle.height })
    }

    CrispRectangle {
        anchors.fill: parent
        anchors.margins: -6
        visible: root.activeFocus && (root.focusReason === Qt.TabFocusReason || root.focusReason === Qt.BacktabFocusReason)
        radius: 10
        color: "transparent"
        border.width: 2
        border.color: Theme.palette.primary
    }
    PulledSelection { onPressedChanged: root.selectByMouse = true }
    MouseArea { // Qt would show an arrow until the first press
        anchors.fill: parent
        z: -1
        acceptedButtons: Qt.NoButton
        cursorShape: root.hoveredLink ? Qt.PointingHandCursor : Qt.IBeamCursor
    }
    TapHandler {
        acceptedDevices: PointerDevice.AllDevices & ~PointerDevice.TouchScreen
        acceptedButtons: Qt.RightButton
        onTapped: point => menu.createObject(root, { x: point.position.x, y: point.position.y })
    }
    TapHandler {
        acceptedDevices: PointerDevice.TouchScreen
        longPressThreshold: 60 // the menu waits until the finger is lifted: what else listens here would not hear of that
        onTapped: point => {
            if (1000 * point.timeHeld >= Application.styleHints.mousePressAndHoldInterval) // else it ticks or opens
                menu.createObject(root, { x: point.position.x, y: point.position.y })
        }
    }
    Component {
        id: menu
        EditMenu { input: root }
    }
}
