import QtQuick
import Tandri

// What is shown when the program cannot start.
Rectangle {
    color: Theme.palette.background

    TandriText {
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 420)
        horizontalAlignment: Text.AlignHCenter
        text: qsTr("岚栖暂时打不开存放记录的文件夹。请检查磁盘空间和权限，再重新打开；已有的记录不受影响。")
        size: 16
        lineFactor: 1.6
    }
}
