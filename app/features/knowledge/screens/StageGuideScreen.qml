import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property StageGuideScreenState screen

    readonly property var guide: screen.guide
    readonly property bool known: chips.options.length > 0 // also while it is hidden, or it would come back at its top

    title: root.screen.title
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("未能读取阶段指南，点击重试")
    alsoUnread: HospitalContactGroup {}
    hasRefresh: true
    refreshing: root.screen.checking
    onRefresh: root.screen.check()
    actions: TandriIconButton {
        icon.name: "refresh"
        tooltip: qsTr("检查知识库更新")
        onClicked: root.askRefresh()
    }

    TandriText {
        Layout.fillWidth: true
        above: 80
        visible: !root.known
        horizontalAlignment: Text.AlignHCenter
        text: qsTr("当前阶段指南将在连接服务后自动同步缓存。")
        color: Theme.palette.textMuted
    }
    ChipRow {
        id: chips
        Layout.bottomMargin: 8
        visible: root.known
        options: root.screen.guides
        selected: root.guide.slug
        onChosen: slug => root.screen.choose(slug)
    }
    TandriText {
        Layout.fillWidth: true
        below: 12
        leftPadding: 4
        rightPadding: 4
        visible: text && root.known
        text: root.screen.notice
        size: 13
        lineFactor: 1.6
        color: Theme.palette.textMuted
    }
    TandriAdaptiveColumns {
        visible: root.known
        primary: GuideArticle { guide: root.guide }
        secondary: GuideNextSteps { screen: root.screen }
    }
    GuideSources {
        visible: root.known
        screen: root.screen
    }
}
