pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

Column {
    id: root

    required property CommunityCommentsSheetState screen

    readonly property int count: screen.comments.count

    spacing: 10

    TandriLoading {
        width: parent.width
        visible: root.screen.loading
        label: qsTr("正在读取评论")
    }
    TandriTextButton {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(implicitWidth, parent.width)
        visible: root.screen.failed
        icon.name: "refresh"
        text: qsTr("评论暂时无法读取")
        onClicked: root.screen.read()
    }
    Column {
        width: parent.width
        visible: !root.screen.loading && !root.screen.failed && root.count === 0
        topPadding: 8
        spacing: 4

        TandriIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "chat_bubble"
            size: 28
            color: Theme.palette.textMuted
        }
        TandriText {
            width: parent.width
            text: qsTr("还没有评论")
            weight: 600
            horizontalAlignment: Text.AlignHCenter
        }
        TandriText {
            width: parent.width
            text: qsTr("留下一句温柔的回应吧。")
            size: 12.5
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignHCenter
        }
    }
    Repeater {
        model: root.screen.comments

        TandriSurface {
            id: card

            required property var row // { author, initial, date, body, own }

            width: root.width
            height: content.implicitHeight + 24
            radius: 16
            color: Theme.palette.muted

            ColumnLayout {
                id: content
                x: 14
                y: 12
                width: parent.width - 28
                spacing: 6

                CommunityByline {
                    row: card.row
                    side: 32
                    tint: card.row.own ? Theme.palette.primarySoft : Theme.palette.secondarySoft
                    foreground: card.row.own ? Theme.palette.primary : Theme.palette.secondary
                }
                CommunityText {
                    Layout.fillWidth: true
                    text: card.row.body
                    written: true
                    lineFactor: 1.6
                }
            }
        }
    }
}
