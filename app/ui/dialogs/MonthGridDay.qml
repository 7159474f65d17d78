import QtQuick
import QtQuick.Templates as T
import Tandri

// One day of a MonthGrid. The space bar and Enter choose it; on a day that is marked Enter is left to the dialog's
// button.
T.AbstractButton {
    id: root

    required property calendarDay day

    readonly property real disc: Math.min(width, height) - 8
    readonly property bool marked: day.begins || day.ends

    function enter(event: var) {
        event.accepted = !marked
        if (event.accepted)
            clicked()
    }

    enabled: day.shown && day.open
    opacity: !day.shown ? 0 : day.open ? 1 : 0.35
    text: day.name
    Accessible.ignored: !day.shown
    Accessible.selectable: true
    Accessible.selected: day.chosen
    Keys.onReturnPressed: event => enter(event)
    Keys.onEnterPressed: event => enter(event)

    background: Item {
        Rectangle { // joins the days of a range
            x: root.day.begins ? parent.width / 2 : 0
            width: parent.width - x - (root.day.ends ? parent.width / 2 : 0)
            height: root.disc
            anchors.verticalCenter: parent.verticalCenter
            visible: root.day.chosen && !(root.day.begins && root.day.ends)
            color: Theme.palette.primarySoft
        }
        Rectangle {
            anchors.centerIn: parent
            width: root.disc
            height: root.disc
            radius: root.disc / 2
            color: root.marked ? Theme.palette.primary : root.hovered && root.enabled ? Theme.palette.primarySoft : "transparent"
            border.width: root.day.today ? 1 : 0
            border.color: Theme.palette.primary

            FocusRing {
                control: root
                anchors.margins: -4
                radius: width / 2
            }
        }
    }
    contentItem: TandriText {
        text: root.day.number
        lineFactor: 1.4
        weight: root.marked || root.day.today ? 600 : 400
        color: root.marked ? Theme.palette.onPrimary : root.day.today ? Theme.palette.primary : Theme.palette.text
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
}
