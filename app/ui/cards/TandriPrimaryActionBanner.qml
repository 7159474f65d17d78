import QtQuick
import QtQuick.Layouts
import Tandri

// The prominent call to do the one thing that matters now. The whole banner is the button.
TandriSurface {
    id: root

    property string icon
    property string title
    property string subtitle
    property string actionLabel
    property bool roseAccent: false // else green

    signal tap()

    readonly property color accent: roseAccent ? Theme.palette.primary : Theme.palette.secondary
    readonly property color foreground: roseAccent ? Theme.palette.onPrimary : Theme.palette.onSecondary

    implicitHeight: 26 + content.implicitHeight
    raised: true
    opacity: enabled ? 1 : 0.55
    color: Theme.palette.isNight ? "#23262f" : roseAccent ? Theme.palette.primarySoft : Theme.palette.secondarySoft
    endColor: Theme.palette.isNight ? Theme.palette.card : roseAccent ? Theme.palette.primaryFaint : Theme.palette.secondaryFaint
    border.color: Theme.palette.isNight ? Theme.palette.borderStrong : Qt.alpha(accent, 58 / 255)

    TapArea {
        anchors.fill: parent
        radius: root.radius
        text: root.title + " " + root.actionLabel
        Accessible.description: root.subtitle
        onClicked: root.tap()
    }
    RowLayout {
        id: content
        x: 15
        y: 13
        width: root.width - 28
        spacing: 0

        CrispRectangle {
            implicitWidth: 40
            implicitHeight: 40
            radius: 12
            color: root.accent

            TandriIcon {
                anchors.centerIn: parent
                name: root.icon
                size: 20
                color: root.foreground
            }
        }
        ColumnLayout {
            Layout.fillWidth: true
            Layout.leftMargin: 12
            Layout.rightMargin: 10
            spacing: 2

            TandriText {
                Layout.fillWidth: true
                text: root.title
                size: 15
                weight: 800
                lineFactor: 1.3
                Accessible.ignored: true
            }
            TandriText {
                Layout.fillWidth: true
                text: root.subtitle
                size: 12.5
                lineFactor: 1.4
                color: Theme.palette.textMuted
                Accessible.ignored: true
            }
        }
        CrispRectangle {
            readonly property real widest: Math.max(112, Math.min(112 * Theme.textFactor, 0.35 * root.width))
            implicitWidth: Math.min(26 + word.implicitWidth, widest)
            implicitHeight: 14 + word.implicitHeight
            radius: height / 2
            color: root.accent

            FittingText {
                id: word
                x: 13
                y: 7
                width: parent.width - 26
                text: root.actionLabel
                size: 12.5
                weight: 700
                color: root.foreground
                Accessible.ignored: true
            }
        }
    }
}
