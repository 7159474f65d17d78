import QtQuick
import Tandri

// One route on the screen: its barrier, its view, how both come and go, and the user's ways back.
Item {
    id: root

    required property Route route

    readonly property bool page: route.kind === Route.Page
    property real shown: 0 // from 0, gone, to 1, in place
    property real sheetHeight: height
    readonly property real beside: page ? 0 : Math.max(0, (Window.width - width) / 2) // in a wider window

    anchors.fill: parent
    visible: !route.hidden

    onShownChanged: measure()
    Component.onCompleted: move(1)
    Connections {
        target: root.route
        function onClosed() { root.move(0) }
    }
    Connections {
        target: view.view
        function onChildrenRectChanged() { root.measure() }
    }

    function measure() {
        if (route.kind === Route.Sheet && view.view)
            sheetHeight = height - view.view.childrenRect.y
    }

    function move(place: real) {
        const seen = visible && !route.covered && !route.first
        motion.stop()
        motion.to = place
        motion.duration = seen ? Theme.duration : 0
        motion.start()
    }

    NumberAnimation {
        id: motion
        target: root
        property: "shown"
        easing.type: Easing.OutCubic
        onFinished: root.route.closing ? root.route.exited() : root.route.entered()
    }

    Keys.onEscapePressed: event => {
        if (!event.isAutoRepeat) // held, it would leave one page after another
            route.escape()
    }

    MouseArea { // nothing behind it is reached, until it closes
        anchors.fill: parent
        anchors.leftMargin: -root.beside
        anchors.rightMargin: -root.beside
        enabled: !root.route.closing
        hoverEnabled: true
        acceptedButtons: Qt.AllButtons
        onClicked: mouse => { if (mouse.button === Qt.LeftButton) root.route.dismiss() }
        onWheel: wheel => wheel.accepted = true

        Rectangle {
            anchors.fill: parent
            visible: !root.page
            color: Theme.palette.scrim
            opacity: root.shown
        }
    }

    ScreenView {
        id: view
        width: parent.width
        height: parent.height
        y: (1 - root.shown) * (root.route.kind === Route.Sheet ? root.sheetHeight : root.page ? 24 : 0)
        opacity: root.route.kind === Route.Sheet ? 1 : root.shown
        scale: root.route.kind === Route.Dialog ? 0.96 + 0.04 * root.shown : 1
        route: root.route
        screen: root.route.screen

        WrittenText {}
    }

    PageMessages {
        y: Math.max(0, root.height - height - (root.route.kind === Route.Sheet ? root.sheetHeight : 0)) // not over its buttons
        visible: !root.page && root.route.top
    }

    MouseArea {
        anchors.fill: parent
        enabled: !root.route.closing
        acceptedButtons: Qt.BackButton
        cursorShape: undefined // it would be an arrow, also where a text lies beneath
        onClicked: root.route.back()
    }
}
