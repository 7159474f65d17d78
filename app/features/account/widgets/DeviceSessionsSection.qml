pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The devices that are signed in. No token is ever shown.
Column {
    id: root

    bottomPadding: 12

    DeviceSessions { id: sessions }

    TandriText {
        x: 16
        width: root.width - 32
        visible: sessions.devices.count === 0 && !sessions.loading && !sessions.failure
        above: 4
        text: qsTr("当前没有可显示的设备会话。")
        size: 13
        color: Theme.palette.textMuted
    }
    RowLayout {
        x: 16
        width: root.width - 24
        visible: sessions.failure

        LiveText {
            Layout.fillWidth: true
            text: sessions.failure
            size: 13
            color: Theme.palette.textMuted
        }
        TandriIconButton {
            icon.name: "refresh"
            tooltip: qsTr("重试")
            onClicked: sessions.retry()
        }
    }
    LazyColumn {
        width: parent.width
        model: sessions.devices
        delegate: TandriRow {
            id: device

            required property var row // { id, name, title, details, current }

            leading: TandriIconTile { icon: device.row.current ? "smartphone" : "devices" }
            title: device.row.title
            subtitle: device.row.details
            trailing: device.row.current ? chip : leave

            TandriChip {
                id: chip
                visible: device.row.current
                text: qsTr("当前")
            }
            TandriIconButton {
                id: leave
                visible: !device.row.current
                enabled: !sessions.busy
                icon.name: "logout"
                tooltip: qsTr("退出此设备")
                Accessible.description: device.row.name
                onClicked: sessions.revoke(device.row.id, device.row.name)
            }
        }
    }
    TandriTextButton {
        x: 4
        width: Math.min(implicitWidth, root.width - 8)
        visible: sessions.hasOthers && !sessions.failure
        enabled: !sessions.busy
        icon.name: "logout"
        text: qsTr("退出其他所有设备")
        onClicked: sessions.revokeOthers()
    }
    TandriProgress { // last: nothing moves under the mouse
        x: 16
        width: root.width - 32
        visible: sessions.loading
        semanticLabel: qsTr("正在读取设备会话")
    }
}
