import QtQuick
import QtQuick.Layouts
import Tandri

// The last request: how it stands, both texts, and what can be done with them.
ColumnLayout {
    id: root

    required property CloudAIWritingScreenState screen
    readonly property var task: screen.task

    Layout.fillWidth: true
    spacing: 0

    LiveText {
        Layout.fillWidth: true
        Layout.topMargin: 16
        text: root.task.label ?? ""
        weight: 700
        color: Theme.palette.primary
    }
    CloudAIText {
        visible: text
        title: qsTr("原文")
        text: root.task.original ?? ""
    }
    TandriDivider {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: suggestion.visible
    }
    CloudAIText {
        id: suggestion
        visible: text
        title: qsTr("AI 建议稿")
        icon: "edit_note"
        text: root.task.candidate ?? ""
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 8
        visible: suggestion.visible
        text: qsTr("请核对事实、姓名和日期。建议稿可能有误。")
        size: 12.5
        color: Theme.palette.textMuted
    }
    TandriFilledButton {
        Layout.topMargin: 16
        expands: true
        visible: root.task.phase === "succeeded"
        enabled: !root.screen.working && !root.screen.givingUp
        text: qsTr("采用到草稿")
        onClicked: root.screen.adopt()
    }
    TandriOutlinedButton {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: root.task.phase === "adopted"
        enabled: !root.screen.working
        text: qsTr("恢复采用前的原文")
        onClicked: root.screen.restore()
    }
    CloudAIConsent {
        id: consent
        visible: root.task.phase === "pending"
        screen: root.screen
    }
    TandriOutlinedButton {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: consent.visible
        enabled: !root.screen.working && consent.given
        text: qsTr("重试原请求")
        onClicked: root.screen.sendAgain()
    }
    TandriTextButton {
        Layout.topMargin: 8
        visible: root.screen.canGiveUp
        enabled: !root.screen.givingUp
        text: root.task.phase === "cancelling" ? qsTr("继续确认取消") : qsTr("放弃本次润色")
        onClicked: root.screen.giveUp()
    }
}
