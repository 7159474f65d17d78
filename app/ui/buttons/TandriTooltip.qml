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

    readonly property bool wanted: text && (control.hovered || control.visualFocus) && !control.pressed
    property T.ToolTip shown

    onWantedChanged: {
        shown?.destroy()
        shown = wanted ? tip.createObject(control) as T.ToolTip : null
    }

    Component {
        id: tip

        T.ToolTip {
            visible: true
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
