import QtQuick
import QtQuick.Templates as T
import Tandri

// Lines, bars and reference lines over two axes. Whoever points at it, touches it or walks through it with the
// arrow keys is told about the nearest point that has a `tip`. Points outside of the range are not seen.
T.Control {
    id: root

    property alias xFrom: plot.xFrom
    property alias xTo: plot.xTo
    property alias yFrom: plot.yFrom
    property alias yTo: plot.yTo
    property alias leftLabels: plot.leftLabels // { at, text }: a line of the grid, and its text where there is room
    property alias bottomLabels: plot.bottomLabels // likewise, the lines only with a verticalGrid
    property alias verticalGrid: plot.verticalGrid
    property alias lines: plot.lines // { points: [{ x, y, tip }], color, width, dashes, dots, filled }
    property alias bars: plot.bars // { x, y, tip, color }
    property alias barWidth: plot.barWidth
    property alias marks: plot.marks // horizontal lines for reference: { at, text, color, dashes }
    property alias current: plot.current // the point that is told about, counted from the left; -1: none
    property string description // for screen readers

    implicitWidth: 240
    implicitHeight: 200
    focusPolicy: plot.count || activeFocus ? Qt.StrongFocus : Qt.NoFocus
    Accessible.role: Accessible.Chart
    Accessible.name: description
    Accessible.description: plot.spot.tip

    onActiveFocusChanged: if (!activeFocus) plot.current = -1
    Keys.onPressed: event => {
        const shown = tip.visible // what appears is said without asking
        event.accepted = !(event.modifiers & ~Qt.KeypadModifier) && plot.pickByKey(event.key)
        if (event.accepted && shown)
            Announcer.say(tip)
    }

    FocusRing {
        control: root
        anchors.margins: -6
        radius: 12
    }
    CrispRectangle {
        visible: plot.spot.tip && plot.spot.barWidth
        x: plot.spot.at.x - width / 2
        y: plot.area.y
        width: plot.spot.barWidth * 1.5
        height: plot.area.height
        radius: 8
        color: Qt.alpha(Theme.palette.text, 0.07)
    }
    ChartPlot {
        id: plot
        objectName: "plot"
        anchors.fill: parent
    }
    HoverHandler {
        onPointChanged: {
            if (!hovered || finger.active) // Qt lets a finger hover too
                return
            finger.wasLast = false
            plot.pickNear(point.position)
        }
        onHoveredChanged: if (!hovered && !finger.wasLast) plot.current = -1
    }
    PointHandler {
        id: finger

        property bool wasLast // it leaves its tip behind

        acceptedDevices: PointerDevice.TouchScreen
        onPointChanged: if (active) plot.pickNear(point.position)
        onActiveChanged: {
            if (!active)
                return
            wasLast = true
            root.forceActiveFocus(Qt.MouseFocusReason)
        }
    }
    DragHandler { // a finger that moves sideways does not want to scroll the page
        acceptedDevices: PointerDevice.TouchScreen
        target: null
        yAxis.enabled: false
    }
    CrispRectangle {
        visible: plot.spot.tip && !plot.spot.barWidth
        x: plot.spot.at.x - width / 2
        y: plot.spot.at.y - height / 2
        width: 20
        height: 20
        radius: 10
        color: Qt.alpha(plot.spot.color, 0.25)
    }
    CrispRectangle {
        id: tip
        objectName: "tip"

        readonly property real above: plot.spot.at.y - height - 12

        visible: plot.spot.tip
        x: Math.max(0, Math.min(plot.spot.at.x - width / 2, root.width - width))
        y: above >= 0 ? above : Math.min(plot.spot.at.y + 12, root.height - height)
        width: Math.min(words.implicitWidth + 20, root.width)
        height: words.height + 10
        radius: 8
        color: Theme.palette.text
        Accessible.role: Accessible.Notification
        Accessible.name: plot.spot.tip

        TandriText {
            id: words
            x: 10
            y: 5
            width: tip.width - 20
            wrapMode: Text.NoWrap // else the width of several lines is that of one
            text: plot.spot.tip
            size: 12
            weight: 600
            color: Theme.palette.background
            Accessible.ignored: true
        }
    }
}
