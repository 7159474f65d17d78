import QtQuick
import QtQuick.Layouts
import Tandri

ColumnLayout {
    id: root

    required property CommunityComposerState screen

    readonly property bool open: !screen.loading && !screen.unread

    spacing: 10

    function goOn() { // where the draft ends
        field.takeText()
        const input = field.input as TextEdit
        input.cursorPosition = input.length
    }

    Timer {
        interval: 0
        running: true // the draft may have been read before
        onTriggered: root.goOn()
    }
    Connections {
        target: root.screen
        function onOpened() { root.goOn() }
    }
    TandriEditorHeader {
        Layout.fillWidth: true
        icon: "forum"
        title: qsTr("分享日常")
        subtitle: qsTr("主动选择的文字与影像，才会发布到社区。")
    }
    LiveText {
        Layout.fillWidth: true
        visible: !root.screen.unread
        text: root.screen.status
        size: 12
        color: Theme.palette.textMuted
    }
    LiveText {
        Layout.fillWidth: true
        visible: root.screen.unconfirmed
        text: qsTr("上次发布结果尚未确认，核对后再继续。")
    }
    TandriProgress {
        Layout.fillWidth: true
        visible: root.screen.loading
    }
    TandriTextButton {
        visible: root.screen.unread
        icon.name: "refresh"
        text: qsTr("重新读取草稿")
        onClicked: root.screen.load()
    }
    Rectangle {
        Layout.fillWidth: true
        implicitHeight: topic.implicitHeight + 20
        visible: root.screen.topic.trim()
        radius: 12
        color: Theme.palette.primarySoft

        CommunityText {
            id: topic
            x: 12
            y: 10
            width: parent.width - 24
            text: AppText.fill(qsTr("{0}：{1}"), [qsTr("参与话题"), root.screen.topic])
            size: 13
            color: Theme.palette.primary
        }
    }
    ChipRow {
        visible: root.open
        enabled: !root.screen.locked
        options: root.screen.circles
        selected: root.screen.circle
        onChosen: circle => root.screen.circle = circle
    }
    ChipRow {
        visible: root.open
        enabled: !root.screen.locked
        options: root.screen.tags
        selected: root.screen.tag
        onChosen: tag => root.screen.tag = tag
    }
    TandriTextField {
        id: field
        visible: root.open
        focus: true
        enabled: !root.screen.locked
        hint: qsTr("今天有什么想分享的？")
        text: root.screen.text
        minLines: 3
        maxLines: 6
        maxLength: 2000
        countsCodePoints: true
        onChanged: text => root.screen.text = text
    }
    CommunityChosenPhotos {
        visible: root.open && root.screen.photos.count > 0
        screen: root.screen
    }
    Flow {
        Layout.fillWidth: true
        visible: root.open
        spacing: 8

        TandriOutlinedButton {
            enabled: !root.screen.locked && root.screen.takesPhotos && root.screen.photos.count < 9
            icon.name: "photo"
            text: qsTr("添加照片")
            onClicked: root.screen.addPhotos()
        }
        TandriOutlinedButton { // where videos are cleaned before they are sent
            enabled: false
            icon.name: "movie"
            text: qsTr("添加视频")
        }
    }
    TandriText {
        Layout.fillWidth: true
        visible: root.open && text
        text: root.screen.photosNote
        size: 12
        color: Theme.palette.textMuted
    }
    TandriProgress {
        Layout.fillWidth: true
        visible: step.visible
        value: root.screen.part || -1 // a first piece may take a minute: until it has arrived something moves
    }
    LiveText {
        id: step
        Layout.fillWidth: true
        visible: root.screen.working && text
        text: root.screen.step
        size: 12.5
        color: Theme.palette.textMuted
    }
    LiveText {
        Layout.fillWidth: true
        visible: text
        text: root.screen.error
        color: Theme.palette.alert
    }
    RowLayout {
        Layout.fillWidth: true
        spacing: 8

        TandriTextButton {
            text: qsTr("保存并关闭")
            onClicked: root.screen.leave()
        }
        TandriFilledButton {
            expands: true
            enabled: root.open && !root.screen.busy && root.screen.filled
            icon.name: "send"
            text: root.screen.unconfirmed ? qsTr("核对发布结果") : qsTr("发布")
            onClicked: root.screen.publish()
        }
    }
    TandriTextButton { // keeps its place, or the first letter would move the field
        readonly property bool useful: root.screen.unread || root.screen.filled

        opacity: !useful ? 0 : enabled ? 1 : 0.5
        enabled: useful && !root.screen.busy
        text: qsTr("清除草稿")
        onClicked: root.screen.discard()
    }
}
