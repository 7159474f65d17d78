import QtQuick
import Tandri

PlaceholderPage {
    required property CountingScreenState screen

    title: qsTr("数胎动")
    symbol: "touch_app"
    text: qsTr("轻点一下，记一次胎动。这一页还在准备中。")
}
