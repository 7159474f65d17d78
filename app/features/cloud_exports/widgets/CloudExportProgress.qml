import QtQuick
import Tandri

// How far the files of an export have come.
Column {
    id: root

    required property CloudExportScreenState screen
    readonly property bool running: screen.downloading // else it can go on from there
    readonly property alias button: button

    topPadding: 8
    spacing: 6

    TandriProgress {
        width: parent.width
        value: root.screen.downloaded
        semanticLabel: qsTr("下载进度")
    }
    Flow {
        width: parent.width
        spacing: 8

        TandriText {
            height: button.height
            text: root.screen.progress
            size: 12.5
            color: Theme.palette.textMuted
            verticalAlignment: Text.AlignVCenter
        }
        TandriTextButton {
            id: button
            enabled: root.running ? !root.screen.sharing : !root.screen.working
            icon.name: root.running ? "stop" : "download"
            text: root.running ? qsTr("停止下载") : qsTr("继续下载")
            onClicked: root.running ? root.screen.stopFetching() : root.screen.fetch(root.screen.interrupted)
        }
    }
    TandriText {
        width: parent.width
        text: qsTr("请留在此页。离开窗口时下载会暂停，回来后可以继续。")
        size: 12.5
        lineFactor: 1.5
        color: Theme.palette.textMuted
    }
}
