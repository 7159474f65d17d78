import QtQuick
import QtQuick.Layouts
import Tandri

// The page in place of one whose cloud space is not that of the account signed in.
TandriPage {
    title: qsTr("云端空间")

    CentredNotice {
        Layout.fillHeight: true

        TandriText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("此账户空间已锁定。请返回账户页，确认当前登录状态。")
        }
    }
}
