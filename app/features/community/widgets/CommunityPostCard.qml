pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// One post among others.
Item {
    id: root

    required property var row // CommunityScreenState says what it holds
    property Flickable page // that scrolls it
    property int tries // another one: photos that failed are read again

    readonly property bool near: { // within a page's height of what is seen
        if (!page)
            return true
        const top = mapToItem(page, 0, 0).y + 0 * (page.contentY + y)
        return top < 2 * page.height && top + height > -page.height
    }
    readonly property bool lacksMedia: near && row.mediaCount > 0 && !row.media.length && !row.mediaFailed

    signal like()
    signal comments()
    signal chosen(string action)
    signal openMedia(int index)
    signal loadMedia()
    signal tryAgain()

    implicitHeight: card.height + 12
    onLacksMediaChanged: if (lacksMedia) loadMedia()
    Component.onCompleted: if (lacksMedia) loadMedia()

    TandriSurface {
        id: card
        width: parent.width
        height: content.implicitHeight + 28
        raised: true

        ColumnLayout {
            id: content
            x: 18
            y: 16
            width: parent.width - 36
            spacing: 0

            RowLayout {
                Layout.fillWidth: true
                spacing: 8

                CommunityByline { row: root.row }
                TandriPopupMenuButton {
                    Layout.rightMargin: -10
                    icon: "more_horiz"
                    tooltip: qsTr("更多操作")
                    options: [
                        { value: "report", label: qsTr("举报这条内容"), icon: "flag" },
                        root.row.own ? { value: "delete", label: qsTr("删除这条内容"), icon: "delete" }
                                     : { value: "block", label: qsTr("屏蔽这位用户"), icon: "person_off" }
                    ]
                    onChosen: action => root.chosen(action)
                }
            }
            Flow {
                Layout.fillWidth: true
                Layout.topMargin: 10
                visible: root.row.badges.length > 0
                spacing: 6

                Repeater {
                    model: root.row.badges

                    TandriChip {
                        required property var modelData
                        text: modelData.text
                        color: modelData.marked ? Theme.palette.tertiarySoft : Theme.palette.secondarySoft
                        foreground: modelData.marked ? Theme.palette.tertiary : Theme.palette.secondary
                    }
                }
            }
            CommunityText {
                Layout.fillWidth: true
                Layout.topMargin: 10
                visible: text
                text: root.row.body
                written: true
                size: 15
                lineFactor: 1.65
            }
            CommunityMediaGallery {
                Layout.fillWidth: true
                Layout.topMargin: 12
                visible: root.row.mediaCount > 0
                media: root.row.media
                failed: root.row.mediaFailed
                near: root.near
                tries: root.tries
                onOpened: index => root.openMedia(index)
                onRetry: root.tryAgain()
            }
            TandriDivider {
                Layout.fillWidth: true
                Layout.topMargin: 14
            }
            RowLayout {
                Layout.fillWidth: true
                Layout.topMargin: 4
                Layout.leftMargin: -10
                spacing: 4

                TandriTextButton {
                    horizontalPadding: 10
                    icon.name: "favorite"
                    filled: root.row.liked
                    toggled: root.row.liked
                    text: qsTr("点赞") + " " + root.row.likes
                    onClicked: root.like()
                    onDoubleClicked: {} // a habit of many, which would take the like back

                    TandriTooltip {
                        control: parent
                        text: root.row.liked ? qsTr("取消点赞") : qsTr("点赞")
                    }
                }
                TandriTextButton {
                    horizontalPadding: 10
                    icon.name: "chat_bubble"
                    text: qsTr("评论") + " " + root.row.comments
                    onClicked: root.comments()

                    TandriTooltip {
                        control: parent
                        text: qsTr("查看评论")
                    }
                }
            }
        }
    }
}
