import QtQuick
import QtQuick.Layouts
import Tandri

// Heads a list of a journal: how much was found, and from which month.
RowLayout {
    id: root

    required property string title
    required property int count
    required property var months // from journalMonthOptions
    property string month
    property bool narrowed: false // there is something to clear

    readonly property string monthLabel: months.find(option => option.value === month)?.label ?? month

    signal monthChosen(string month)
    signal clear()

    spacing: 4

    ColumnLayout {
        spacing: 0

        TandriText {
            Layout.fillWidth: true
            text: root.title
            size: 13
            weight: 600
            Accessible.role: Accessible.Heading
        }
        LiveText {
            Layout.fillWidth: true
            text: AppText.fill(qsTr("找到 {0} 篇"), [root.count])
            size: 12
            color: Theme.palette.textMuted
        }
    }
    TandriPopupMenuButton {
        inline: true
        tooltip: qsTr("按月份查看")
        current: root.monthLabel
        options: root.months
        child: RowLayout {
            spacing: 2

            TandriText {
                Layout.fillWidth: true
                Layout.minimumHeight: 44
                verticalAlignment: Text.AlignVCenter
                text: root.monthLabel
                size: 13
                weight: 600
                maximumLineCount: 2
                color: Theme.palette.primary
                Accessible.ignored: true
            }
            TandriIcon {
                name: "expand_more"
                size: 18
                color: Theme.palette.primary
            }
        }
        onChosen: month => root.monthChosen(month)
    }
    TandriIconButton {
        visible: root.narrowed
        icon.name: "filter_alt_off"
        foreground: Theme.palette.textMuted
        tooltip: qsTr("清除筛选")
        onClicked: root.clear()
    }
}
