pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tandri

// A month of days to choose from. It turns by its arrows, its two lists and, inside the grid, by keys.
Flickable {
    id: root

    required property CalendarMonth calendar

    readonly property real cell: Math.max(36, Math.min(width / 7, 44), 24 * Theme.textFactor)
    readonly property bool scrolls: contentWidth > width

    implicitWidth: 7 * 44
    implicitHeight: column.implicitHeight + (scrolls ? 14 : 0)
    contentWidth: Math.max(width, 7 * cell)
    contentHeight: height
    boundsBehavior: Flickable.StopAtBounds
    interactive: scrolls
    clip: scrolls

    function reveal(x: real) {
        contentX = Math.max(x + contentWidth / 7 - width, Math.min(contentX, x))
    }

    T.ScrollBar.horizontal: T.ScrollBar {
        visible: root.scrolls
        implicitHeight: 11
        padding: 3
        contentItem: Rectangle {
            radius: 2.5
            color: Theme.palette.outline
            opacity: 0.6
        }
    }

    ColumnLayout {
        id: column
        width: root.contentWidth
        spacing: 4

        RowLayout {
            spacing: 0

            TandriIconButton {
                icon.name: "chevron_left"
                tooltip: qsTr("上个月")
                enabled: root.calendar.hasPrevious
                onClicked: root.calendar.turn(-1)
            }
            Item { Layout.fillWidth: true }
            RowLayout {
                layoutDirection: root.calendar.yearFirst ? Qt.LeftToRight : Qt.RightToLeft
                spacing: 0

                CaptionList {
                    text: root.calendar.yearText
                    options: root.calendar.years
                    value: root.calendar.year
                    onChosen: year => root.calendar.show(year, root.calendar.month)
                }
                CaptionList {
                    text: root.calendar.monthText
                    options: root.calendar.months
                    value: root.calendar.month
                    onChosen: month => root.calendar.show(root.calendar.year, month)
                }
            }
            Item { Layout.fillWidth: true }
            TandriIconButton {
                icon.name: "chevron_right"
                tooltip: qsTr("下个月")
                enabled: root.calendar.hasNext
                onClicked: root.calendar.turn(1)
            }
        }
        Grid {
            columns: 7

            Repeater {
                model: root.calendar.weekdays
                TandriText {
                    required property string modelData
                    width: root.contentWidth / 7
                    text: modelData
                    size: 12
                    color: Theme.palette.textMuted
                    horizontalAlignment: Text.AlignHCenter
                    Accessible.ignored: true
                }
            }
        }
        Grid {
            columns: 7

            Repeater {
                id: days
                model: root.calendar
                MonthGridDay {
                    required property int index

                    width: root.contentWidth / 7
                    height: root.cell
                    Component.onCompleted: focus = index === root.calendar.entry
                    onFocusChanged: if (focus) root.reveal(x)
                    focusPolicy: index === root.calendar.entry || activeFocus ? Qt.StrongFocus : Qt.ClickFocus
                    onClicked: root.calendar.pick(index)
                    onDoubleClicked: {} // chooses once: a range would end where it begins
                    Keys.onPressed: event => {
                        const there = root.calendar.move(index, event.key)
                        event.accepted = there >= 0
                        if (event.accepted)
                            days.itemAt(there).forceActiveFocus(Qt.TabFocusReason)
                    }
                }
            }
        }
    }
}
