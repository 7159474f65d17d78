import QtQuick
import QtQuick.Layouts
import Tandri

// Where a comment is written, or the way to sign in first.
ColumnLayout {
    id: root

    required property CommunityCommentsSheetState screen
    property alias field: field

    spacing: 8

    TandriDivider { Layout.fillWidth: true }
    TandriFilledButton {
        visible: !root.screen.member
        expands: true
        icon.name: "login"
        text: qsTr("登录后参与评论")
        onClicked: root.screen.close(true)
    }
    LiveText {
        Layout.fillWidth: true
        visible: text
        text: root.screen.error
        size: 13
        color: Theme.palette.alert
    }
    LiveText {
        Layout.fillWidth: true
        visible: root.screen.unconfirmed
        text: qsTr("上次回应尚未确认，重试会核对同一次发送。")
        size: 12.5
        color: Theme.palette.textMuted
    }
    RowLayout {
        Layout.fillWidth: true
        visible: root.screen.member
        spacing: 8

        TandriTextField {
            id: field
            enabled: !root.screen.sending && !root.screen.unconfirmed
            hint: qsTr("写下友善的回应")
            text: root.screen.text
            maxLength: 1000
            countsCodePoints: true
            counted: false
            maxLines: 3
            enterKey: Qt.EnterKeySend
            onChanged: text => root.screen.edit(text)
            onSubmitted: root.screen.send()
        }
        TandriIconButton {
            Layout.alignment: Qt.AlignBottom
            Layout.bottomMargin: 2
            variant: ButtonVariant.Primary
            busy: root.screen.sending
            enabled: root.screen.text.trim() !== ""
            icon.name: root.screen.unconfirmed ? "refresh" : "send"
            tooltip: qsTr("发送评论")
            onClicked: {
                field.forceActiveFocus(Qt.OtherFocusReason) // for the next comment
                root.screen.send()
            }
        }
    }
    TandriText {
        Layout.fillWidth: true
        visible: root.screen.member
        text: qsTr("未发送的回应会在本次交流页保留。")
        size: 12
        color: Theme.palette.textMuted
    }

    Connections {
        target: root.screen
        function onPublished() { field.takeText() }
    }
}
