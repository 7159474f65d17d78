import QtQuick
import QtQuick.Layouts
import Tandri

// One way of using the program.
TandriSurface {
    id: root

    required property string eyebrow
    required property string title
    required property string body
    required property string image
    required property color tint
    required property color accent
    property string notice
    property Item action

    implicitHeight: column.implicitHeight + 36
    radius: 24
    raised: true
    color: Theme.palette.isNight ? Theme.palette.card : tint
    border.color: Theme.palette.isNight ? Theme.palette.borderStrong : Qt.alpha(accent, 42 / 255)

    ColumnLayout {
        id: column
        x: 18
        y: 18
        width: parent.width - 36
        spacing: 14

        TextsWithArt {
            Layout.fillWidth: true
            source: root.image

            TandriText {
                Layout.fillWidth: true
                text: root.eyebrow
                size: 12
                weight: 500
                color: root.accent
            }
            TandriText {
                Layout.fillWidth: true
                Layout.topMargin: 4
                text: root.title
                size: 24
                lineFactor: 1.35
                weight: 700
                Accessible.role: Accessible.Heading
            }
            TandriText {
                Layout.fillWidth: true
                Layout.topMargin: 4
                text: root.body
                size: 13
                lineFactor: 1.6
                color: Theme.palette.textMuted
            }
        }
        Slot {
            Layout.fillWidth: true
            item: root.action
            stretch: true
        }
        TandriText {
            Layout.fillWidth: true
            visible: text
            text: root.notice
            size: 12.5
            color: Theme.palette.textMuted
        }
    }
}
