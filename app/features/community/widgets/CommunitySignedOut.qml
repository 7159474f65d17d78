import QtQuick
import QtQuick.Layouts
import Tandri

// What a sheet shows once its account is no longer signed in.
ColumnLayout {
    id: root

    signal close()

    Layout.fillWidth: true
    Layout.margins: 24
    spacing: 12

    LiveText {
        Layout.fillWidth: true
        text: qsTr("登录状态已改变，本机内容未删除。")
    }
    TandriTextButton {
        text: qsTr("关闭", "a sheet")
        onClicked: root.close()
    }
}
