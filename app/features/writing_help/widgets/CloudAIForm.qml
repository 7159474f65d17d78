import QtQuick
import QtQuick.Layouts
import Tandri

// A new request.
ColumnLayout {
    id: root

    required property CloudAIWritingScreenState screen
    readonly property bool offered: screen.models.length > 0

    Layout.fillWidth: true
    spacing: 0

    CloudAIText {
        title: qsTr("本次原文")
        text: root.screen.body
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: !root.offered && !root.screen.working
        text: qsTr("暂时没有可用的润色服务，原稿不受影响。")
        color: Theme.palette.textMuted
    }
    TandriTextButton {
        visible: !root.offered
        enabled: !root.screen.working
        text: qsTr("重新查询")
        onClicked: root.screen.query()
    }
    TandriSelect {
        Layout.fillWidth: true
        Layout.topMargin: 16
        visible: root.offered
        enabled: !root.screen.working
        label: qsTr("服务商与模型")
        options: root.screen.models
        value: root.screen.model
        onChanged: model => root.screen.model = model
    }
    TandriSegmentedButton {
        Layout.topMargin: 16
        visible: root.offered
        enabled: !root.screen.working
        options: [
            { value: "natural", label: qsTr("自然") },
            { value: "gentle", label: qsTr("温柔") },
            { value: "concise", label: qsTr("简短") }
        ]
        selected: root.screen.style
        onChosen: style => root.screen.style = style
    }
    CloudAIConsent {
        id: consent
        visible: root.offered
        screen: root.screen
    }
    TandriFilledButton {
        Layout.topMargin: 16
        expands: true
        visible: root.offered
        enabled: !root.screen.working && consent.given
        text: root.screen.hasTask ? qsTr("重新生成建议稿") : qsTr("生成建议稿")
        onClicked: root.screen.generate()
    }
}
