import QtQuick
import QtQuick.Layouts
import Tandri

// The invitation that was made, whether it can still be used, and its code.
ColumnLayout {
    id: root

    required property PendingFamilyAction action

    Layout.fillWidth: true
    spacing: 8

    TandriText {
        Layout.fillWidth: true
        visible: root.action.readingInvite.running
        text: qsTr("正在核对邀请是否仍然有效…")
        size: 13
    }
    TandriProgress {
        Layout.fillWidth: true
        visible: root.action.readingInvite.running
        semanticLabel: qsTr("核对邀请状态")
    }
    LiveText {
        Layout.fillWidth: true
        visible: root.action.readingInvite.failure
        text: visible ? qsTr("暂时无法核对邀请状态，口令回执仍保留。") : ""
        size: 13
    }
    TandriTextButton {
        Layout.leftMargin: -8
        visible: root.action.readingInvite.failure
        enabled: !root.action.working
        icon.name: "refresh"
        text: qsTr("重新核对状态")
        onClicked: root.action.readInviteAgain()
    }
    ColumnLayout {
        Layout.fillWidth: true
        visible: root.action.readingInvite.done
        spacing: 8

        InviteTexts {
            Layout.fillWidth: true
            invite: root.action.invite
        }
        LiveText { // it may expire under the user's eyes
            Layout.fillWidth: true
            visible: text
            text: root.action.readingInvite.done && !root.action.codeUsable ? qsTr("此口令无法继续使用，点「完成」收起回执后可创建新的邀请。") : ""
            size: 13
        }
        TandriOutlinedButton {
            enabled: root.action.codeUsable && !root.action.working
            icon.name: "content_copy"
            text: qsTr("复制邀请口令")
            onClicked: root.action.copyCode()
        }
    }
}
