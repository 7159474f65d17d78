pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Tandri

// The menu of a text input under the right mouse button. It opens when it is made, and goes when it closes.
T.Menu {
    id: root

    required property var input // a TextInput or TextEdit
    property TextEntry entry // none for a text that is only read
    property bool secret: false // its text is never copied

    component Choice: T.MenuItem {
        id: choice

        height: visible ? implicitHeight : 0
        implicitHeight: Math.max(40, implicitContentHeight + 16)
        opacity: enabled ? 1 : 0.5

        background: Rectangle {
            radius: 10
            color: choice.highlighted ? Theme.palette.primarySoft : "transparent"
        }
        contentItem: TandriText {
            leftPadding: 12
            verticalAlignment: Text.AlignVCenter
            text: choice.text
        }
    }

    Component.onCompleted: {
        if (entry) entry.menuOpen = true
        open()
    }
    onClosed: {
        input.forceActiveFocus(Qt.PopupFocusReason)
        if (entry) entry.menuOpen = false
        destroy()
    }

    implicitWidth: 168 * Theme.textFactor
    implicitHeight: contentItem.implicitHeight + 12
    padding: 6
    margins: 8
    focus: true

    background: TandriSurface {
        radius: 14
        raised: true
    }
    contentItem: ListView {
        implicitHeight: contentHeight
        model: root.contentModel
        currentIndex: root.currentIndex
        interactive: false
        focus: true
        Keys.onPressed: event => event.accepted = event.key === Qt.Key_Alt // it would close the menu, and Alt+Left the page

        Shortcut {
            sequences: ["Alt+Left", "Back"]
            enabled: root.visible
            onActivated: root.close()
        }
    }

    Choice {
        text: qsTr("剪切")
        visible: root.entry && !root.secret
        enabled: root.input.selectedText !== ""
        onTriggered: root.entry.copy(true)
    }
    Choice {
        text: qsTr("复制")
        visible: !root.secret
        enabled: root.input.selectedText !== ""
        onTriggered: root.entry ? root.entry.copy(false) : root.input.copy()
    }
    Choice {
        text: qsTr("粘贴")
        visible: root.entry
        enabled: root.input.canPaste
        onTriggered: root.entry.paste()
    }
    Choice {
        text: qsTr("全选")
        enabled: root.input.length > 0
        onTriggered: root.input.selectAll()
    }
}
