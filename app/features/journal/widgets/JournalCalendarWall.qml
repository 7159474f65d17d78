pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A month of a journal as a wall of its days, with their photos. Tab reaches the days once, arrow keys move
// among them, and the page keys turn the month.
TandriSurface {
    id: root

    required property JournalCalendar calendar
    property string selected // the id of an entry
    property bool hasKeepsake: false // of a month with entries

    readonly property int cell: (column.width - 6 * grid.spacing) / 7 // whole pixels keep the photos sharp
    readonly property int cellHeight: cell / 0.88

    signal turn(string month)
    signal openEntry(string id)
    signal createOn(date day)
    signal openKeepsake()

    Layout.fillWidth: true
    implicitHeight: column.height + 30
    raised: true

    // Where a key leads among the days; -1 for another key.
    function goal(from: int, key: int): int {
        const steps = ({ [Qt.Key_Left]: -1, [Qt.Key_Right]: 1, [Qt.Key_Up]: -7, [Qt.Key_Down]: 7 })[key]
        return steps && from + steps >= 0 && from + steps < days.count ? from + steps : -1
    }

    Keys.onPressed: event => {
        const months = event.key === Qt.Key_PageUp ? -1 : event.key === Qt.Key_PageDown ? 1 : 0
        event.accepted = months !== 0
        if (months < 0 || months > 0 && calendar.hasNext)
            turn(calendar.turned(months))
    }

    ColumnLayout {
        id: column
        x: 14
        y: 12
        width: parent.width - 28
        spacing: 8

        Flow {
            Layout.fillWidth: true
            spacing: 4

            Row {
                id: turning
                spacing: 4 // for the focus frame

                TandriIconButton {
                    icon.name: "chevron_left"
                    tooltip: qsTr("上个月")
                    onClicked: root.turn(root.calendar.turned(-1))
                }
                TandriText {
                    height: 44
                    verticalAlignment: Text.AlignVCenter
                    text: root.calendar.month
                    size: 16
                    weight: 800
                    Accessible.role: Accessible.Heading
                }
                TandriIconButton {
                    icon.name: "chevron_right"
                    tooltip: qsTr("下个月")
                    enabled: root.calendar.hasNext
                    onClicked: root.turn(root.calendar.turned(1))
                }
            }
            Item { // at the end of the line, or below where there is no room
                readonly property real room: parent.width - turning.width - 4
                readonly property real wanted: keepsake.visible ? keepsake.implicitWidth : kept.implicitWidth
                readonly property bool joined: wanted <= room

                width: joined ? room : parent.width
                height: keepsake.visible ? keepsake.height : kept.height

                TandriOutlinedButton {
                    id: keepsake
                    x: parent.joined ? parent.width - width : 0
                    width: Math.min(implicitWidth, parent.width)
                    visible: root.hasKeepsake && root.calendar.daysKept > 0
                    icon.name: "auto_stories"
                    text: qsTr("月度纪念册")
                    onClicked: root.openKeepsake()
                }
                TandriText {
                    id: kept
                    width: parent.width
                    height: Math.max(44, implicitHeight)
                    visible: !keepsake.visible
                    leftPadding: 8
                    horizontalAlignment: parent.joined ? Text.AlignRight : Text.AlignLeft
                    verticalAlignment: Text.AlignVCenter
                    text: AppText.fill(qsTr("本月留存 {0} 天"), [root.calendar.daysKept])
                    size: 12.5
                    color: Theme.palette.textMuted
                }
            }
        }
        Row {
            spacing: grid.spacing

            Repeater {
                model: [qsTr("一"), qsTr("二"), qsTr("三"), qsTr("四"), qsTr("五"), qsTr("六"), qsTr("日")]
                TandriText {
                    required property string modelData
                    width: root.cell
                    text: modelData
                    size: 11.5
                    weight: 700
                    color: Theme.palette.textMuted
                    horizontalAlignment: Text.AlignHCenter
                    Accessible.ignored: true
                }
            }
        }
        Grid {
            id: grid
            Layout.fillWidth: true
            columns: 7
            spacing: 6

            Repeater {
                model: root.calendar.blanks
                Item {
                    width: root.cell
                    height: root.cellHeight
                }
            }
            Repeater {
                id: days

                property int focused: 0

                model: root.calendar.days
                JournalWallDay {
                    required property int index

                    width: root.cell
                    height: root.cellHeight
                    selected: row.entryId !== "" && row.entryId === root.selected
                    focusPolicy: index === Math.min(days.focused, days.count - 1) ? Qt.StrongFocus : Qt.ClickFocus
                    onActiveFocusChanged: if (activeFocus) days.focused = index
                    onClicked: row.hasEntries ? root.openEntry(row.entryId) : root.createOn(row.day)
                    Keys.onPressed: event => {
                        const there = root.goal(index, event.key)
                        event.accepted = there >= 0
                        if (event.accepted)
                            days.itemAt(there).forceActiveFocus(Qt.TabFocusReason)
                    }
                }
            }
        }
    }
}
