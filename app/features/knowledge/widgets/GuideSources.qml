pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Where a guide has its knowledge from.
ColumnLayout {
    id: root

    required property StageGuideScreenState screen

    readonly property var guide: screen.guide
    readonly property var sources: guide.sources ?? []

    Layout.fillWidth: true
    spacing: 0

    TandriDivider {
        Layout.fillWidth: true
        Layout.topMargin: 24
        Layout.bottomMargin: 12
    }
    TandriText {
        Layout.fillWidth: true
        leftPadding: 4
        text: root.guide.reviewed ?? ""
        size: 12
        weight: 600
        color: Theme.palette.textMuted
    }
    Repeater {
        model: root.sources.length

        TapArea {
            id: source
            required property int index
            readonly property var row: root.sources[index] ?? { name: "", url: "" }

            Layout.fillWidth: true
            Layout.maximumWidth: implicitWidth
            implicitWidth: implicitContentWidth + 8
            implicitHeight: Math.max(row.url ? 40 : 24, implicitContentHeight + 8)
            horizontalPadding: 4
            radius: 8
            enabled: row.url
            text: row.name
            role: row.url ? Accessible.Link : Accessible.StaticText
            onClicked: root.screen.openSource(row.url)

            contentItem: ButtonLabel {
                icon: source.row.url ? "open_in_new" : ""
                iconSize: 15
                iconColor: Theme.palette.primary
                gap: 6
                text: source.row.name
                size: 13
                underline: source.row.url
                color: source.row.url ? Theme.palette.primary : Theme.palette.textMuted
            }
        }
    }
    TandriFootnote {
        leftPadding: 4
        text: qsTr("以上内容基于权威临床指南整理，仅供日常照护科普参考，不替代医生面对面诊断。")
    }
}
