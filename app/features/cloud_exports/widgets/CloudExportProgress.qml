import QtQuick
import Tandri

// How far the files of an export have come.
Column {
    id: root

    required property CloudExportScreenState screen
    readonly property alias stop: stop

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
            height: stop.height
            text: root.screen.progress
            size: 12.5
            color: Theme.palette.textMuted
            verticalAlignment: Text.AlignVCenter
        }
        TandriTextButton {
            id: stop
            enabled: !root.screen.sharing
            icon.name: "stop"
            text: qsTr("停止下载")
            onClicked: root.screen.stopFetching()
        }
    }
}
