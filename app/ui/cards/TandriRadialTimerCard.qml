import QtQuick
import QtQuick.Layouts
import Tandri

// A timer as a ring that fills, with the one action that starts or ends it.
TandriSurface {
    id: root

    property string title
    property string badge
    property string value // in the ring
    property string caption // under the value
    property string description
    property string actionLabel
    property real progress: 0 // 0 to 1
    property bool active: false // the timer runs
    property bool busy: false // the action is being carried out
    property bool tappable: false

    signal action()
    signal tap()

    implicitHeight: 30 + content.implicitHeight
    raised: true
    border.color: active ? Qt.alpha(Theme.palette.secondary, 90 / 255) : Theme.palette.border

    TapArea {
        anchors.fill: parent
        visible: root.tappable
        radius: root.radius
        text: root.title
        Accessible.description: root.description
        onClicked: root.tap()
    }
    ColumnLayout {
        id: content
        x: 15
        y: 15
        width: root.width - 30
        spacing: 12

        CardTitle {
            title: root.title
            badge: root.badge
            maximumLineCount: 1
        }
        RadialArc {
            id: ring
            Layout.alignment: Qt.AlignHCenter
            implicitWidth: 102 * Math.max(1, Theme.textFactor) // its texts must fit
            implicitHeight: implicitWidth
            progress: Math.max(0.06, Math.min(root.progress, 1))
            color: Theme.palette.secondary
            trackColor: Theme.palette.secondarySoft

            Column {
                width: parent.width - 24
                anchors.centerIn: parent
                spacing: 2

                FittingText {
                    width: parent.width
                    horizontalAlignment: Text.AlignHCenter
                    least: 0.3
                    text: root.value
                    size: 16.5
                    weight: 800
                    color: root.active ? Theme.palette.secondary : Theme.palette.text
                }
                FittingText {
                    width: parent.width
                    horizontalAlignment: Text.AlignHCenter
                    text: root.caption
                    size: 10.5
                    color: Theme.palette.textMuted
                }
            }
        }
        TandriText {
            Layout.fillWidth: true
            Layout.topMargin: -2
            horizontalAlignment: Text.AlignHCenter
            text: root.description
            size: 11.5
            lineFactor: 1.4
            color: Theme.palette.textMuted
            maximumLineCount: 2
        }
        TandriSurface {
            Layout.fillWidth: true
            implicitHeight: 20 + word.implicitHeight
            radius: height / 2
            color: root.busy ? Qt.alpha(Theme.palette.secondary, 140 / 255) : Theme.palette.secondary
            border.width: 0

            MouseArea { // while it is busy, a tap on it is not one on the card
                anchors.fill: parent
            }
            TapArea {
                anchors.fill: parent
                enabled: !root.busy
                radius: parent.radius
                text: root.actionLabel
                onClicked: root.action()
            }
            TandriText {
                id: word
                x: 14
                y: 10
                width: parent.width - 28
                horizontalAlignment: Text.AlignHCenter
                text: root.actionLabel
                size: 13.5
                weight: 700
                color: Theme.palette.onSecondary
                maximumLineCount: 1
                Accessible.ignored: true
            }
        }
    }
}
