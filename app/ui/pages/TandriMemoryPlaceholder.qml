import QtQuick
import QtQuick.Layouts
import Tandri

// The reading pane while nothing is chosen, or when the chosen memory can no longer be shown.
TandriPage {
    id: root

    property bool unavailable: false

    title: qsTr("岚栖收藏")
    hasBack: false
    backText: qsTr("返回回忆")
    color: "transparent"
    sidePadding: 28
    topPadding: 28
    bottomPadding: 28

    Item {
        Layout.fillWidth: true
        Layout.fillHeight: true
        implicitHeight: card.height

        TandriSurface {
            id: card
            anchors.centerIn: parent
            width: Math.min(parent.width, 480, words.implicitWidth + 56)
            height: words.implicitHeight + 64
            raised: true
            radius: 26

            ColumnLayout {
                id: words
                x: 28
                y: 32
                width: parent.width - 56
                spacing: 0

                Item {
                    Layout.fillWidth: true
                    implicitHeight: 164
                    TandriNightArt {
                        height: 164
                        anchors.horizontalCenter: parent.horizontalCenter
                        source: "qrc:/assets/illustrations/tandri_memory_book.png"
                    }
                }
                TandriText {
                    Layout.fillWidth: true
                    above: 18
                    text: root.unavailable ? qsTr("这篇回忆暂时无法查看") : qsTr("选择一篇回忆")
                    textStyle: TextStyle.TitleMedium
                    horizontalAlignment: Text.AlignHCenter
                }
                TandriText {
                    Layout.fillWidth: true
                    above: 8
                    text: root.unavailable ? qsTr("记录可能已删除或撤回分享，家庭成员身份变化也会影响访问。")
                                           : qsTr("在左侧选择记录，在这里岚栖阅读。")
                    lineFactor: 1.6
                    color: Theme.palette.textMuted
                    horizontalAlignment: Text.AlignHCenter
                }
            }
        }
    }
}
