import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CloudModeLockedScreenState screen

    title: qsTr("回忆")

    CentredNotice {
        Layout.fillHeight: true

        TandriIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "lock"
            size: 40
            color: Theme.palette.primaryMuted
        }
        TandriText {
            width: parent.width
            above: 16
            below: 20
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("本机内容仍保留。请登录原账户，继续查看和同步此空间。")
        }
        TandriFilledButton {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(implicitWidth, parent.width)
            text: qsTr("前往登录")
            onClicked: root.screen.openAccount()
        }
        Item {
            width: 1
            height: 24
        }
        LocalJournalSection { width: parent.width }
    }
}
