import QtQuick
import Tandri

// Copies what is chosen. It stands at the bottom of the page however long the list is.
Rectangle {
    id: root

    required property CloudImportScreenState screen

    implicitWidth: 640
    implicitHeight: column.height + 22
    color: Theme.palette.background
    Behavior on color { ColorAnimation { duration: Theme.duration } }

    TandriDivider { width: parent.width }

    Column {
        id: column
        y: 10
        width: Math.min(680, root.width - 40)
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 8

        TandriCheckboxListTile {
            width: parent.width
            visible: !root.screen.working
            contentPadding: 0
            verticalPadding: 0
            title: AppText.fill(qsTr("确认归属 {0}，并复制所选 {1} 条记录，并同意准备影像处理副本"), [root.screen.babyName, root.screen.selected])
            value: root.screen.confirmed
            onChanged: on => root.screen.confirmed = on
        }
        TandriText {
            width: parent.width
            visible: root.screen.working
            text: qsTr("离开此页会停下，下次接着复制。")
            size: 13
            color: Theme.palette.textMuted
        }
        TandriProgress {
            width: parent.width
            visible: root.screen.working
            value: root.screen.progress
            semanticLabel: qsTr("正在备份和复制")
        }
        TandriFilledButton {
            width: parent.width
            expands: true
            enabled: root.screen.confirmed && !root.screen.working
            icon.name: "backup"
            text: root.screen.working ? qsTr("处理中") : qsTr("先备份，再复制")
            onClicked: root.screen.copy()
        }
    }
}
