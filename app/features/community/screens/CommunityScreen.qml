import QtQuick
import Tandri

PlaceholderPage {
    required property CommunityScreenState screen

    title: qsTr("圈子")
    symbol: "forum"
    text: qsTr("和其他爸爸妈妈聊聊的地方，还在准备中。")
}
