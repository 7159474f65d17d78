pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// One route on the screen: its barrier, its view, and how both come and go.
FocusScope {
    id: root

    required property Route route

    readonly property bool page: route.kind === Route.Page
    property real shown: route.first && page ? 1 : 0 // 0 gone, 1 in place
    property real hidden: route.covered ? 1 : 0 // 1 once the page above is in place

    visible: hidden < 1
    focus: route.top
    Component.onCompleted: shown = 1

    Behavior on shown {
        NumberAnimation { duration: Theme.duration; easing.type: Easing.OutCubic }
    }
    Behavior on hidden {
        enabled: root.route.covered
        NumberAnimation { duration: Theme.duration + 50 }
    }
    Connections {
        target: root.route
        function onClosed() { root.shown = 0 }
    }
    onShownChanged: if (shown === 0 && route.closing) route.exited()

    MouseArea { // the barrier: nothing behind it is reached
        anchors.fill: parent
        visible: !root.page
        hoverEnabled: true
        onClicked: root.route.dismiss()
        onWheel: wheel => wheel.accepted = true

        Rectangle {
            anchors.fill: parent
            color: Theme.palette.scrim
            opacity: root.shown
        }
    }

    ScreenView {
        width: parent.width
        height: parent.height
        y: root.route.kind === Route.Sheet ? (1 - root.shown) * height / 2 : root.page ? (1 - root.shown) * 24 : 0
        opacity: root.route.kind === Route.Sheet ? 1 : root.shown
        scale: root.route.kind === Route.Dialog ? 0.96 + 0.04 * root.shown : 1
        enabled: root.route.top || root.page && !root.route.covered
        route: root.route
        screen: root.route.screen
        focus: true
    }
}
