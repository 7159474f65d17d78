import QtQuick
import QtQuick.Layouts
import Tandri

// Leads to the guide of a stage for today. It takes no place while there is none.
TandriSurface {
    id: root

    required property string stage // "pregnancy", "postpartum" or "parenting"

    readonly property var guide: card.guide
    readonly property bool known: guide.title !== undefined
    // The stored guide is there at once. One that the service sends later would push what lies below it from
    // under the finger: it waits until the user rests.
    property bool placed: false

    Layout.fillWidth: true
    Layout.topMargin: 12
    implicitHeight: texts.implicitHeight + 26
    visible: known && placed
    raised: true
    color: Theme.palette.adaptCardSurface(Theme.palette.tertiaryFaint)

    Component.onCompleted: placed = known
    // Another language, whose guides may come while the user taps here: on a page that nobody sees nothing moves.
    onKnownChanged: placed = known && !parent.visible

    StageGuideCard {
        id: card
        stage: root.stage
    }
    Timer {
        id: rest
        interval: 3000
        running: root.known && !root.placed
        onTriggered: root.placed = true
    }
    PressWatcher { onPressed: if (rest.running) rest.restart() }
    TapArea {
        anchors.fill: parent
        radius: root.radius
        text: root.guide.title ?? ""
        Accessible.description: [root.guide.label, root.guide.progress, root.guide.summary].filter(Boolean).join("\n")
        onClicked: card.open()
    }
    TandriIconTile {
        id: badge
        x: 16
        y: 13
        icon: "menu_book"
        tint: Theme.palette.tertiarySoft
        foreground: Theme.palette.tertiary
    }
    ColumnLayout {
        id: texts
        x: badge.x + badge.width + 12
        y: 13
        width: arrow.x - x - 4
        spacing: 3

        GridLayout {
            columns: label.implicitWidth + progress.implicitWidth + 8 <= texts.width ? 2 : 1
            columnSpacing: 8
            rowSpacing: 0

            FittingText {
                id: label
                Layout.fillWidth: true
                text: root.guide.label ?? ""
                size: 12
                weight: 600
                color: Theme.palette.tertiary
                Accessible.ignored: true
            }
            TandriText {
                id: progress
                visible: text
                text: root.guide.progress ?? ""
                size: 12
                weight: 600
                color: Theme.palette.textMuted
                Accessible.ignored: true
            }
        }
        TandriText {
            Layout.fillWidth: true
            text: root.guide.title ?? ""
            size: 15
            weight: 700
            lineFactor: 1.4
            Accessible.ignored: true
        }
        TandriText {
            objectName: "beginning" // a tap shows the rest
            Layout.fillWidth: true
            text: root.guide.summary ?? ""
            maximumLineCount: Math.round(2 * Theme.textFactor)
            size: 12.5
            lineFactor: 1.45
            color: Theme.palette.textMuted
            Accessible.ignored: true
        }
    }
    TandriIcon {
        id: arrow
        x: root.width - width - 12
        anchors.verticalCenter: parent.verticalCenter
        name: "chevron_right"
        size: 22
        color: Theme.palette.textMuted
    }
}
