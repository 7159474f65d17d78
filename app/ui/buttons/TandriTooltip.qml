pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Tandri

// Names a control that shows only a symbol, while the pointer rests on it or the keyboard has reached it.
// Placed inside the control; it is made only when it is needed.
Item {
    id: root

    required property T.AbstractButton control
    property string text
    property bool known: false // it was pressed (Qt takes a finger for a pointer that rests there until the next tap), or the user types

    readonly property bool wanted: text && control.visible && (control.hovered && !known || control.visualFocus) && !control.pressed
    property T.ToolTip shown

    onWantedChanged: {
        shown?.destroy()
        shown = wanted ? tip.createObject(control) as T.ToolTip : null
    }

    Connections {
        target: root.control
        function onPressedChanged() { if (root.control.pressed) root.known = !root.control.visualFocus } // else by a key
        function onHoveredChanged() { if (!root.control.hovered) root.known = false }
    }
    Component {
        id: tip

        T.ToolTip {
            readonly property Flickable page: {
                let item = root.control.parent
                while (item && !(item instanceof Flickable)) item = item.parent
                return item as Flickable
            }
            readonly property real scrolled: page?.contentY ?? 0

            function showInView() { // the control may be scrolled away and keep the focus
                const middle = page ? root.control.mapToItem(page, 0, root.control.height / 2).y : 0
                visible = !page || middle > 0 && middle < page.height
            }

            readonly property Connections writing: Connections { // it would lie over what is being typed
                target: root.Window.activeFocusItem as TextEdit
                function onTextChanged() { root.known = true }
            }

            onScrolledChanged: showInView()
            Component.onCompleted: showInView()
            delay: 500
            x: Math.round((root.control.width - width) / 2)
            y: root.control.height + 8
            margins: 8
            implicitWidth: Math.min(contentItem.implicitWidth + leftPadding + rightPadding, 280)
            implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding
            horizontalPadding: 10
            verticalPadding: 5
            closePolicy: T.Popup.NoAutoClose

            contentItem: TandriText {
                text: root.text
                size: 12
                color: Theme.palette.background
                Accessible.ignored: true
            }
            background: Rectangle {
                radius: 8
                color: Theme.palette.text
            }
        }
    }
}
