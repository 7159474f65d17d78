import QtQuick
import QtQuick.Layouts
import Tandri

// Says who may read an entry, and whether the cloud knows that already.
Column {
    id: root

    required property var visibility // from visibilityTexts
    property bool leads: false // to the sync centre where something is to be seen to

    signal openSync()

    Layout.fillWidth: true
    spacing: 8

    TandriGroup {
        width: parent.width

        TandriRow {
            leading: TandriIconTile {
                icon: root.visibility.attention ? "cloud_sync" : "lock"
                tint: root.visibility.attention ? Theme.palette.tertiarySoft : Theme.palette.secondarySoft
                foreground: root.visibility.attention ? Theme.palette.tertiary : Theme.palette.secondary
            }
            title: root.visibility.title ?? ""
            subtitle: root.visibility.details ?? ""
        }
        TandriRow {
            visible: subtitle !== ""
            title: qsTr("本机设置")
            subtitle: root.visibility.here ?? ""
        }
        TandriRow {
            visible: subtitle !== ""
            title: qsTr("上次云端确认")
            subtitle: root.visibility.cloud ?? ""
        }
    }
    TandriTextButton {
        width: Math.min(implicitWidth, parent.width)
        visible: root.leads && root.visibility.note !== undefined
        icon.name: "sync"
        text: qsTr("查看同步状态")
        onClicked: root.openSync()
    }
    TandriFootnote {
        width: parent.width
        visible: text
        text: root.visibility.note ?? ""
    }
}
