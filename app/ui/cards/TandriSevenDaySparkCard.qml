pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A small column chart of seven days, the oldest first; a tap chooses a day.
TandriSurface {
    id: root

    property string title
    property string badge
    property var labels: []
    property var counts: []
    property int highlightIndex: -1

    signal chosen(index: int)

    readonly property int most: Math.max(1, ...counts)

    implicitHeight: 30 + content.implicitHeight
    raised: true

    ColumnLayout {
        id: content
        x: 15
        y: 15
        width: root.width - 30
        spacing: 12

        CardTitle {
            title: root.title
            badge: root.badge
            badgePadding: 9
        }
        RowLayout {
            spacing: 0

            Repeater {
                model: root.labels.length // a number: the columns stay when only their counts change

                TapArea {
                    id: day

                    required property int index
                    readonly property int count: root.counts[index] ?? 0
                    readonly property string label: root.labels[index] ?? ""
                    readonly property bool highlighted: index === root.highlightIndex

                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    Layout.preferredWidth: 1
                    implicitHeight: 4 + column.height
                    radius: 10
                    text: label + " " + count
                    toggled: highlighted
                    onClicked: root.chosen(index)

                    Column {
                        id: column

                        readonly property color textColor: day.highlighted ? Theme.palette.secondary : Theme.palette.textMuted
                        readonly property int textWeight: day.highlighted ? 800 : 500

                        x: 3
                        width: parent.width - 6
                        anchors.bottom: parent.bottom
                        anchors.bottomMargin: 2

                        TandriText {
                            anchors.horizontalCenter: parent.horizontalCenter
                            text: day.count
                            size: 10.5
                            weight: column.textWeight
                            color: column.textColor
                            Accessible.ignored: true
                        }
                        Item { width: 1; height: 4 }
                        TandriSurface {
                            anchors.horizontalCenter: parent.horizontalCenter
                            width: 22
                            height: 36 * (day.count ? Math.max(0.22, day.count / root.most) : 0.14)
                            radius: 7
                            color: day.highlighted ? Theme.palette.secondary : Theme.palette.secondarySoft
                            border.color: Qt.alpha(Theme.palette.secondary, 70 / 255)
                        }
                        Item { width: 1; height: 5 }
                        TandriText {
                            width: parent.width
                            horizontalAlignment: Text.AlignHCenter
                            maximumLineCount: 1
                            text: day.label
                            size: Math.max(5, Math.min(10.5, width / Theme.textFactor / 3.3)) // large letters still fit
                            weight: column.textWeight
                            color: column.textColor
                            Accessible.ignored: true
                        }
                    }
                }
            }
        }
    }
}
