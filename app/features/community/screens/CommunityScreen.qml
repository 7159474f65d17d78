pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CommunityScreenState screen

    title: qsTr("圈子")
    maxWidth: screen.connected ? 1240 : 680
    bottomPadding: 100 // the button covers no post
    hasRefresh: screen.connected
    refreshing: screen.loading
    onRefresh: screen.refresh()

    actions: [
        TandriIconButton { // a mouse cannot pull the page down
            visible: root.screen.connected
            icon.name: "refresh"
            tooltip: qsTr("刷新")
            onClicked: root.askRefresh()
        },
        TandriIconButton {
            visible: root.screen.connected && root.screen.signedIn
            enabled: root.screen.nickname !== undefined
            icon.name: "edit"
            tooltip: qsTr("编辑社区昵称")
            onClicked: root.screen.editNickname()
        }
    ]
    floatingButton: TandriFloatingButton {
        visible: root.screen.connected
        horizontalPadding: 20
        icon.name: "edit"
        iconSize: 22
        text: qsTr("分享日常")
        labelSize: 15
        labelWeight: 600
        tooltip: qsTr("发布内容")
        onClicked: root.screen.compose()
    }

    CommunityGate { visible: !root.screen.connected }
    TandriAdaptiveColumns {
        visible: root.screen.connected
        primary: CommunityWelcome { screen: root.screen }
        secondary: ColumnLayout {
            spacing: 0

            ChipRow {
                options: root.screen.circles
                selected: root.screen.circle
                onChosen: circle => root.screen.selectCircle(circle)
            }
            ChipRow {
                Layout.topMargin: 4
                options: root.screen.tags
                selected: root.screen.tag
                onChosen: tag => root.screen.selectTag(tag)
            }
            CommunityTopicCard {
                Layout.topMargin: 12
                visible: root.screen.topic !== undefined
                topic: root.screen.topic ?? { badge: "", title: "", prompt: "" }
                onTalk: root.screen.compose(true)
            }
            TandriSectionHeader { title: root.screen.heading }
            CommunityNotice {
                Layout.bottomMargin: 12
                visible: root.screen.error
                text: root.screen.error
                canRetry: true
                onRetry: root.screen.refresh()
            }
            TandriSpinner {
                Layout.alignment: Qt.AlignHCenter
                Layout.topMargin: 24
                visible: root.screen.loading && root.screen.posts.count === 0
            }
            CommunityNotice {
                visible: !root.screen.loading && !root.screen.error && root.screen.posts.count === 0
                text: qsTr("这个圈子还没有公开内容，写下第一句岚栖话吧。")
            }
            LazyColumn {
                Layout.fillWidth: true
                model: root.screen.posts

                delegate: CommunityPostCard {
                    page: root.columnView
                    tries: root.screen.tries
                    onLike: root.screen.like(row.id)
                    onComments: root.screen.openComments(row.id)
                    onChosen: action => {
                        if (action === "report") root.screen.report(row.id)
                        else if (action === "block") root.screen.block(row.id)
                        else root.screen.remove(row.id)
                    }
                    onOpenMedia: index => root.screen.openMedia(row.id, index)
                    onLoadMedia: root.screen.loadMedia(row.id)
                    onTryAgain: root.screen.tryAgain()
                }
            }
        }
    }
}
