import QtQuick
import Tandri

TandriPage {
    id: root

    required property JournalDetailScreenState screen

    title: qsTr("岚栖收藏")
    leading: TandriIconButton {
        icon.name: "arrow_back"
        foreground: Theme.palette.text
        tooltip: qsTr("返回回忆")
        onClicked: root.screen.leave()
    }
}
