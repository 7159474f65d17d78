pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Tandri

// Lays out buttons as the cells of an action bar: two short ones side by side, any others one under another.
Item {
    id: root

    property real radius: 0 // of the card whose corners the cells fill
    property int joined: 0 // where the card goes on, such as Qt.TopEdge
    property bool stacked: buttons.length !== 2 || 16 * Theme.textFactor > 20
        || buttons.some(button => Theme.textWidth(button.text, label.font) > width / 2 - 36)

    property bool complete: false // before, each new button of a long menu would place all the others again
    readonly property var buttons: complete ? Array.from(children).filter(child => child instanceof T.AbstractButton) : []
    readonly property real tallest: Math.max(0, ...buttons.map(button => button.implicitHeight))

    implicitHeight: buttons.length && stacked ? buttons[buttons.length - 1].y + buttons[buttons.length - 1].height : tallest

    onButtonsChanged: buttons.forEach((button, i) => {
        const above = buttons[i - 1]
        const last = i === buttons.length - 1
        button.dialogAction = true
        button.x = Qt.binding(() => stacked ? 0 : i * width / 2)
        button.y = Qt.binding(() => stacked && above ? above.y + above.height : 0)
        button.width = Qt.binding(() => stacked ? width : width / 2)
        button.height = Qt.binding(() => stacked ? button.implicitHeight : tallest)
        button.radius = Qt.binding(() => radius)
        button.joined = Qt.binding(() => joined | (above ? stacked ? Qt.TopEdge : Qt.LeftEdge : 0)
            | (last ? 0 : stacked ? Qt.BottomEdge : Qt.RightEdge))
    })

    Component.onCompleted: complete = true
    Keys.onPressed: event => {
        const keys = stacked ? [Qt.Key_Up, Qt.Key_Down] : [Qt.Key_Left, Qt.Key_Right] // the other two scroll
        const step = event.modifiers || !keys.includes(event.key) ? NaN : event.key === keys[0] ? -1 : 1
        const able = buttons.filter(button => button.enabled)
        const next = able[able.findIndex(button => button.activeFocus) + step]
        event.accepted = next !== undefined
        next?.forceActiveFocus(Qt.TabFocusReason)
    }

    TandriText {
        id: label
        visible: false
        size: 16
        weight: 600
    }
    Item { // the hairlines between the cells
        z: 1

        Repeater {
            model: Math.max(0, root.buttons.length - 1)
            TandriDivider {
                required property int index
                readonly property Item next: root.buttons[index + 1]
                x: next.x
                y: next.y
                width: root.stacked ? root.width : 1
                height: root.stacked ? 1 : root.height
            }
        }
    }
}
