import QtQuick
import QtQuick.Layouts
import Tandri

// One figure of a HeroStatRow.
TandriSurface {
    id: root

    property string label
    property string value
    property string detail
    property bool strongDetail: false // it says what matters most
    property bool tappable: false

    signal tap()

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: 1 // the same for all: each takes an equal share
    implicitHeight: 20 + texts.implicitHeight
    radius: 16
    color: Theme.palette.glass
    border.color: Theme.palette.isNight ? Theme.palette.borderStrong : Qt.alpha(Theme.palette.card, 200 / 255)

    TapArea {
        anchors.fill: parent
        visible: root.tappable
        radius: root.radius
        text: root.label + " " + root.value
        Accessible.description: root.detail
        onClicked: root.tap()
    }
    ColumnLayout {
        id: texts
        x: 12
        y: 10
        width: root.width - 22
        spacing: 0

        FittingText {
            Layout.fillWidth: true
            Layout.bottomMargin: 2
            text: root.label
            size: 11.5
            weight: 500
            color: Theme.palette.textMuted
            Accessible.ignored: root.tappable
        }
        FittingText {
            Layout.fillWidth: true
            text: root.value
            least: 0.6
            size: 17
            weight: 800
            Accessible.ignored: root.tappable
        }
        FittingText {
            Layout.fillWidth: true
            visible: text
            text: root.detail
            least: 0.65
            size: root.strongDetail ? 15 : 11
            weight: root.strongDetail ? 700 : 400
            color: root.strongDetail ? Theme.palette.text : Theme.palette.textMuted
            Accessible.ignored: root.tappable
        }
    }
}
