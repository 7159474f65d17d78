pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The records of the day in the order of time, all or those of one kind.
Column {
    id: root

    required property ParentingRecordsScreenState screen

    readonly property bool filtered: screen.kind >= 0
    readonly property bool narrow: width < 220 * Theme.textFactor // for a column of times
    readonly property real timeWidth: 56 * Math.max(1, Math.min(1.8, Theme.textFactor))
    readonly property var dots: ({
        stool: "#d8a138", care: Theme.palette.primary, body: Theme.palette.secondaryMuted, day: Theme.palette.secondary
    })

    TandriSectionHeader {
        width: parent.width
        title: qsTr("当天时间线")
        trailing: TandriText {
            text: root.filtered ? AppText.fill(qsTr("显示 {0} / {1} 条"), [root.screen.timeline.count, root.screen.count])
                : AppText.fill(qsTr("{0} 条"), [root.screen.count])
            size: 12
            color: Theme.palette.textMuted
        }
    }
    PillChoices {
        width: parent.width
        options: root.screen.kinds
        selected: root.screen.kind
        onChosen: kind => root.screen.kind = kind
    }
    TandriGroup {
        width: parent.width
        visible: root.screen.timeline.count > 0
        dividerIndent: root.narrow ? 37 : 41 + root.timeWidth // where the titles begin

        LazyColumn {
            width: parent.width
            model: root.screen.timeline
            delegate: LazyRow { // { kind, id, time, date, title, details, dot }
                id: event

                leading: Row {
                    spacing: 4

                    Column {
                        width: root.timeWidth
                        visible: !root.narrow
                        anchors.verticalCenter: parent.verticalCenter

                        TandriText {
                            text: event.row.time
                            weight: 700
                            Accessible.ignored: true
                        }
                        TandriText {
                            visible: text
                            text: event.row.date
                            size: 11
                            color: Theme.palette.textMuted
                            Accessible.ignored: true
                        }
                    }
                    CrispRectangle {
                        width: 9
                        height: 9
                        anchors.verticalCenter: parent.verticalCenter
                        radius: 4.5
                        color: root.dots[event.row.dot]
                    }
                }
                title: root.narrow ? spoken : row.title
                spoken: row.time + " " + row.title
                subtitle: row.details
                tappable: true
                onTap: root.screen.changeRecord(row.kind, row.id)
            }
        }
    }
    TandriGroup {
        width: parent.width
        visible: root.screen.timeline.count === 0
        padding: 20
        divided: false

        BabyIllustration {
            anchors.horizontalCenter: parent.horizontalCenter
            height: 140
            asset: "assets/illustrations/tandri_memory_book.png"
        }
        TandriText {
            width: parent.width
            above: 8
            horizontalAlignment: Text.AlignHCenter
            text: root.filtered ? AppText.fill(qsTr("这一天还没有{0}记录"), [root.screen.kindName]) : qsTr("这一天还没有记录")
            color: Theme.palette.textMuted
        }
        Item {
            width: parent.width
            height: visible ? all.height + 12 : 0
            visible: root.filtered

            TandriOutlinedButton {
                id: all
                y: 12
                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.min(implicitWidth, parent.width)
                text: qsTr("查看当天全部记录")
                onClicked: root.screen.kind = -1
            }
        }
    }
}
