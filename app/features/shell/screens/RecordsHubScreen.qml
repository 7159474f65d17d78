import QtQuick
import Tandri

FocusScope {
    id: root

    required property RecordsHubScreenState screen

    Rectangle {
        anchors.fill: parent
        color: Theme.palette.background
        Behavior on color { ColorAnimation { duration: Theme.duration } }
    }
    TandriSegmentedButton {
        id: tabs
        x: (parent.width - childrenRect.width) / 2
        y: 8
        width: Math.min(420 * Math.max(1, Theme.textFactor), parent.width - 32)
        options: root.screen.parenting ? [
            { value: 0, label: qsTr("日常时间线"), icon: "event_note" },
            { value: 1, label: qsTr("生长趋势"), icon: "spa" }
        ] : [
            { value: 0, label: qsTr("胎动与照护"), icon: "event_note" },
            { value: 1, label: qsTr("B超生长"), icon: "monitor_heart" }
        ]
        selected: root.screen.tab
        onChosen: tab => root.screen.selectTab(tab)
    }
    RetainedTabView {
        anchors.fill: parent
        anchors.topMargin: tabs.y + tabs.height + 6
        focus: true
        index: root.screen.tab
        count: 2
        page: index => root.screen.page(index)
    }
}
