pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A day from midnight to midnight: sleep as bars, feeds as dots, the day before above it. One can look through
// today's strip by pointer or arrow keys; a pill then tells what was recorded. Moments are fractions of the day.
TandriSurface {
    id: root

    property string title
    property var todaySpans: [] // of sleep: { start, end }
    property var todayFeeds: []
    property var yesterdaySpans: []
    property var yesterdayFeeds: []
    property var events: [] // for the pill: { at, end, label }, the nearest is named; only what lasts has an end
    property Item trailing // a SectionLink

    property real scrub: -1 // the moment that is looked at; negative: none

    readonly property bool hasYesterday: yesterdaySpans.length + yesterdayFeeds.length > 0
    readonly property real labelWidth: Math.max(30, before.implicitWidth, now.implicitWidth)
    readonly property string found: scrub < 0 ? "" : DayRhythm.labelAt(scrub, events, qsTr("无记录"))

    implicitHeight: 24 + content.implicitHeight
    raised: true

    ColumnLayout {
        id: content
        x: 15
        y: 12
        width: root.width - 30
        spacing: 0

        RowLayout {
            spacing: 0
            FittingText {
                Layout.fillWidth: true
                text: root.title
                size: 13
                weight: 800
                Accessible.role: Accessible.Heading
            }
            Slot { item: root.trailing }
        }
        TandriSurface {
            Layout.fillWidth: true
            Layout.topMargin: 8
            visible: root.scrub >= 0
            implicitHeight: 10 + pill.implicitHeight
            radius: height / 2
            color: Theme.palette.muted

            TapArea {
                id: close
                objectName: "pill"
                anchors.fill: parent
                radius: parent.radius
                text: root.found
                Accessible.description: qsTr("收起时间提示")
                onClicked: {
                    root.scrub = -1
                    today.forceActiveFocus(close.focusReason)
                }
            }
            RowLayout {
                id: pill
                x: 10
                y: 5
                width: parent.width - 20
                spacing: 6
                TandriIcon {
                    name: "schedule"
                    size: 13
                }
                TandriText {
                    Layout.fillWidth: true
                    text: root.found
                    size: 11.5
                    weight: 600
                    maximumLineCount: 1
                    Accessible.ignored: true
                }
                TandriIcon {
                    name: "close"
                    size: 14
                    color: Theme.palette.textMuted
                }
            }
        }
        RowLayout {
            Layout.topMargin: 10
            visible: root.hasYesterday
            spacing: 6
            TandriText {
                id: before
                Layout.preferredWidth: root.labelWidth
                text: qsTr("昨日")
                size: 10
                color: Theme.palette.textMuted
                maximumLineCount: 1
            }
            RhythmStrip {
                Layout.fillWidth: true
                Layout.preferredHeight: 13
                opacity: 0.62
                spans: root.yesterdaySpans
                feeds: root.yesterdayFeeds
                outlineAlpha: 90
            }
        }
        RowLayout {
            Layout.topMargin: root.hasYesterday ? 6 : 10
            spacing: 6
            TandriText {
                id: now
                Layout.preferredWidth: root.labelWidth
                visible: root.hasYesterday
                text: qsTr("今日")
                size: 10
                weight: 700
                color: Theme.palette.secondary
                maximumLineCount: 1
            }
            DayScrubber {
                id: today
                objectName: "scrubber"
                Layout.fillWidth: true
                spans: root.todaySpans
                feeds: root.todayFeeds
                cursor: root.scrub
                start: DayRhythm.latest(root.events)
                Accessible.name: root.found || root.title
                onScrubbed: moment => root.scrub = moment
            }
        }
        Item {
            id: hours

            readonly property bool narrow: content.width < 360 || 11 * Theme.textFactor > 14

            Layout.fillWidth: true
            Layout.leftMargin: root.hasYesterday ? root.labelWidth + 6 : 0
            Layout.topMargin: 6
            implicitHeight: childrenRect.height

            Repeater {
                model: 5
                TandriText {
                    required property int index
                    readonly property int hour: index * 6

                    x: (hours.width - width) * index / 4
                    text: hours.narrow ? hour + "h" : String(hour).padStart(2, "0") + ":00"
                    size: 10.5
                    color: Theme.palette.textMuted
                    Accessible.ignored: true
                }
            }
        }
    }
}
