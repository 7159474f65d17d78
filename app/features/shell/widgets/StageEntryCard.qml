import QtQuick
import QtQuick.Layouts
import Tandri

// The large card of one care stage.
TandriSurface {
    id: root

    required property string title
    required property string subtitle
    required property string features
    required property string illustration
    required property color surface
    required property color accent
    property string badge

    signal tap

    implicitHeight: row.implicitHeight + 40
    radius: 24
    raised: true
    color: Theme.palette.isNight ? Theme.palette.card : surface
    border.color: Theme.palette.isNight ? Theme.palette.borderStrong : Qt.alpha(accent, 42 / 255)

    TapArea {
        anchors.fill: parent
        radius: root.radius
        text: root.title
        Accessible.description: root.badge + " " + root.subtitle + " " + root.features
        onClicked: root.tap()
    }
    TextsWithArt {
        id: row
        x: 22
        y: 20
        width: parent.width - 34
        source: root.illustration
        artWidth: 178
        artHeight: 148

        Rectangle {
            Layout.fillWidth: true
            Layout.maximumWidth: implicitWidth
            Layout.bottomMargin: 10
            visible: root.badge
            implicitWidth: badge.implicitWidth + 18
            implicitHeight: badge.implicitHeight + 6
            radius: Math.min(height / 2, 20)
            color: Theme.palette.isNight ? Theme.palette.muted : Qt.alpha(Theme.palette.card, 220 / 255)
            TandriText {
                id: badge
                x: 9
                y: 3
                width: parent.width - 18
                text: root.badge
                size: 11.5
                weight: 600
                color: root.accent
                Accessible.ignored: true
            }
        }
        TandriText {
            Layout.fillWidth: true
            text: root.subtitle
            size: 12
            weight: 500
            color: root.accent
            Accessible.ignored: true
        }
        UnbrokenText {
            Layout.fillWidth: true
            Layout.topMargin: 8
            text: root.title
            fullSize: 28
            lineFactor: 1.35
            weight: 700
            Accessible.ignored: true
        }
        TandriText {
            Layout.fillWidth: true
            Layout.topMargin: 6
            text: root.features
            size: 12
            lineFactor: 1.6
            color: Theme.palette.textMuted
            Accessible.ignored: true
        }
        TandriIcon {
            Layout.topMargin: 16
            name: "arrow_forward"
            size: 22
            color: root.accent
        }
    }
}
