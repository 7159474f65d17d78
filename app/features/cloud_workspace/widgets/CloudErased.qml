import QtQuick
import QtQuick.Layouts
import Tandri

// The page in place of one whose entry was erased for good.
TandriPage {
    title: qsTr("日记已删除")

    CentredNotice {
        Layout.fillHeight: true

        TandriText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("这条云端日记已永久删除，不能继续编辑或恢复。")
        }
    }
}
