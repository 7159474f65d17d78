import QtQuick
import Tandri

// The large round button that counts a kick, and springs back when one was counted.
TapArea {
    id: root

    required property Flickable page
    property bool complete: false

    readonly property bool bright: Theme.palette.isNight && !complete // in the dark, nothing on the page outshines it
    readonly property color accent: complete ? Theme.palette.secondary : Theme.palette.primary
    readonly property color foreground: bright ? Theme.palette.onPrimary : accent

    function bounce() { spring.restart() }

    implicitWidth: 168
    implicitHeight: 168
    radius: width / 2
    color: complete ? Theme.palette.secondarySoft : bright ? Theme.palette.primary : Theme.palette.primarySoft
    hoverColor: color
    pressColor: color
    borderColor: Qt.alpha(accent, 0.45)
    text: complete ? qsTr("已完成") : qsTr("记录胎动")
    Keys.onReleased: event => event.accepted = event.isAutoRepeat // Space, held, is one kick

    MouseArea {
        anchors.fill: parent
        preventStealing: true // a hand that slips counts; it does not scroll the page
        onPressed: root.forceActiveFocus(Qt.MouseFocusReason)
        onClicked: root.clicked()
    }
    MultiPointTouchArea { // of two quick taps of a finger, Qt 6.4 gives a MouseArea only the first
        anchors.fill: parent
        mouseEnabled: false
        touchPoints: TouchPoint { id: finger }
        onPressed: root.forceActiveFocus(Qt.MouseFocusReason)
        onReleased: if (root.contains(Qt.point(finger.x, finger.y))) root.clicked()
    }
    Binding { // a finger that slips counts too
        target: root.page
        property: "interactive"
        value: false
        when: finger.pressed
    }
    SequentialAnimation {
        id: spring
        NumberAnimation {
            target: root
            property: "scale"
            to: 0.88
            duration: Theme.duration ? 100 : 0
            easing.type: Easing.InOutQuad
        }
        NumberAnimation {
            target: root
            property: "scale"
            to: 1
            duration: Theme.duration ? 100 : 0
            easing.type: Easing.InOutQuad
        }
    }
    Column {
        width: parent.width - 24
        anchors.centerIn: parent
        spacing: 8

        BabyAssetIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            asset: root.complete ? "assets/icons/baby/success_check.png" : "assets/icons/baby/kick.png"
            size: 64
            color: root.foreground
        }
        FittingText {
            width: 124 // the circle is narrower here
            anchors.horizontalCenter: parent.horizontalCenter
            horizontalAlignment: Text.AlignHCenter
            text: root.complete ? qsTr("已完成") : qsTr("点击记录")
            least: 0.6 // whole also with texts of twice the size
            size: 16
            weight: 700
            color: root.foreground
            Accessible.ignored: true
        }
    }
}
