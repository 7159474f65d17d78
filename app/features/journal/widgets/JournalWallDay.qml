import QtQuick
import Tandri

// One day of a JournalCalendarWall.
TapArea {
    id: root

    required property var row // of a JournalCalendar
    property bool selected: false

    readonly property bool pictured: photo.width > 0 && photo.status !== Photo.Failed

    enabled: !row.isFuture
    radius: 12
    ringInset: -3
    color: row.hasEntries ? Theme.palette.isNight ? Theme.palette.mutedStrong : Theme.palette.tertiarySoft
        : row.isToday ? Theme.palette.primaryFaint
        : Qt.alpha(Theme.palette.muted, (row.isFuture ? 80 : 180) / 255)
    text: row.name
    Accessible.selectable: true
    Accessible.selected: selected
    Behavior on color { ColorAnimation { duration: Theme.duration } }

    Photo {
        id: photo
        width: root.row.photo ? root.width : 0 // else nothing is read
        height: root.height
        file: root.row.photo?.file ?? ""
        sha256: root.row.photo?.sha256 ?? ""
        copyWidth: 640
        radius: root.radius
    }
    Rectangle { // makes the number readable
        anchors.fill: parent
        visible: root.pictured
        radius: root.radius
        gradient: Gradient {
            GradientStop { position: 0; color: Qt.rgba(0, 0, 0, 110 / 255) }
            GradientStop { position: 1; color: "transparent" }
        }
    }
    CrispRectangle {
        anchors.fill: parent
        radius: root.radius
        color: "transparent"
        border.width: root.selected ? 1.8 : 1
        border.color: root.selected ? Theme.palette.primary
            : root.row.isToday ? Qt.alpha(Theme.palette.primary, 120 / 255)
            : root.pictured ? "transparent" : Theme.palette.border
    }
    TandriText {
        x: 6
        y: 4
        text: root.row.number
        size: 11.5
        weight: root.row.hasEntries || root.row.isToday ? 800 : 500
        color: root.pictured ? "#ffffff" : Theme.palette.text
        opacity: root.row.isFuture ? 110 / 255 : 1
        Accessible.ignored: true
    }
    TandriIcon {
        anchors.right: parent.right
        anchors.rightMargin: 4
        y: 5
        visible: root.row.hasMilestone
        name: "star"
        filled: true
        size: Math.max(8, Math.min(12, root.width - 26)) // beside the number
        color: root.pictured ? "#ffe082" : Theme.palette.tertiary
    }
    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 6
        width: 6
        height: 6
        radius: 3
        visible: root.row.hasEntries && !root.pictured
        color: Theme.palette.primary
    }
}
