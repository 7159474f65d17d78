import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property JournalDetailScreenState screen

    title: qsTr("岚栖收藏")
    maxWidth: 680
    leading: TandriIconButton {
        icon.name: "arrow_back"
        foreground: Theme.palette.text
        tooltip: qsTr("返回回忆")
        onClicked: root.screen.leave()
    }
    actions: Row {
        visible: root.screen.status === JournalDetailScreenState.There

        TandriIconButton {
            enabled: !root.screen.busy
            icon.name: "edit"
            tooltip: qsTr("编辑记录")
            onClicked: root.screen.edit()
        }
        TandriPopupMenuButton {
            enabled: !root.screen.busy
            options: [
                { value: "versions", label: qsTr("修订历史"), icon: "history" },
                { value: "export", label: qsTr("导出记录"), icon: "ios_share" },
                { value: "delete", label: qsTr("移入回收站"), icon: "delete" }
            ]
            onChosen: value => {
                switch (value) {
                case "versions": return root.screen.openVersions()
                case "export": return root.screen.exportEntry()
                case "delete": return root.screen.remove()
                }
            }
        }
    }

    TandriLoading { visible: root.screen.status === JournalDetailScreenState.Loading }
    TandriTextButton {
        readonly property bool isGone: root.screen.status === JournalDetailScreenState.Gone

        Layout.alignment: Qt.AlignHCenter
        Layout.topMargin: 24
        visible: isGone || root.screen.status === JournalDetailScreenState.Unread
        icon.name: "refresh"
        text: isGone ? qsTr("记录已不在时间线中") : qsTr("记录未能读取，重试")
        onClicked: root.screen.retry()
    }
    JournalReadingContent {
        visible: root.screen.status === JournalDetailScreenState.There
        dateLabel: root.screen.date
        metaLabel: root.screen.about
        milestone: root.screen.milestone
        body: root.screen.body
        media: root.screen.media
        privacyLabel: qsTr("仅自己 · 已保存在本机")
        updatedLabel: root.screen.updated
        canTick: !root.screen.busy
        onDoubleTap: root.screen.edit()
        onToggleChecklist: (segment, line) => root.screen.toggleChecklist(segment, line)
        onOpenMedia: index => root.screen.openMedia(index)
        onOpenLink: address => root.screen.openAddress(address)
    }
}
