import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CloudModeSetupScreenState screen

    readonly property Item saveBar: TandriSaveBar {
        label: qsTr("继续同步")
        icon: "cloud_done"
        canSave: root.screen.ready
        message: root.screen.error
        onSave: root.screen.activate()
    }

    title: screen.asking ? qsTr("选择宝宝档案") : qsTr("同步中")
    maxWidth: screen.asking ? 640 : 420
    hasBack: !screen.working
    bottomBar: screen.asking ? saveBar : null

    BackHandler { enabled: root.screen.working } // what has begun is brought to its end

    CentredNotice {
        Layout.fillHeight: visible
        visible: !root.screen.asking

        TandriNightArt {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 150
            height: 112
            source: "qrc:/assets/illustrations/tandri_memory_book.png"
        }
        LiveText {
            width: parent.width
            above: 20
            below: 8
            text: root.screen.step || qsTr("正在为你自动同步记录…")
            textStyle: TextStyle.TitleMedium
            horizontalAlignment: Text.AlignHCenter
        }
        TandriText {
            width: parent.width
            below: 8
            text: qsTr("日常照护、回忆与照片会自动备份到你的个人私密云端。")
            size: 13
            lineFactor: 1.5
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignHCenter
        }
        TandriText {
            width: parent.width
            visible: !PlatformCapabilities.cloudMediaUpload
            text: PlatformCapabilities.mediaUploadUnavailable
            size: 13
            lineFactor: 1.5
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignHCenter
        }
        Item {
            width: 1
            height: 20
        }
        TandriProgress {
            width: parent.width
            value: root.screen.progress
            semanticLabel: root.screen.step || qsTr("正在为你自动同步记录…")
        }
    }
    ColumnLayout {
        Layout.fillWidth: true
        visible: root.screen.asking
        spacing: 0

        StageHero {
            eyebrow: qsTr("宝宝档案")
            title: qsTr("确认同步到哪位宝宝")
            subtitle: root.screen.reason
            illustration: "assets/illustrations/tandri_memory_book.png"
            tint: Theme.palette.secondarySoft
        }
        TandriFormSection {
            title: qsTr("宝宝归属")

            Column {
                width: parent.width
                bottomPadding: 12
                spacing: 16

                TandriSelect {
                    readonly property bool asks: root.screen.asking && enabled && !value

                    width: parent.width
                    enabled: !root.screen.working && !root.screen.unread && !root.screen.reading
                    label: qsTr("将这台设备的记录归属到哪位宝宝？")
                    options: root.screen.options
                    value: root.screen.selection
                    onChanged: value => root.screen.selection = value
                    onAsksChanged: if (asks) forceActiveFocus(Qt.TabFocusReason)
                }
                TandriProgress {
                    width: parent.width
                    visible: root.screen.reading
                    semanticLabel: qsTr("正在读取云端宝宝档案")
                }
                TandriTextButton {
                    visible: root.screen.unread
                    icon.name: "refresh"
                    text: qsTr("云端档案读取失败，重试")
                    onClicked: root.screen.decide()
                    onVisibleChanged: if (visible) forceActiveFocus(Qt.TabFocusReason)
                }
                TandriTextField {
                    width: parent.width
                    visible: root.screen.named
                    enabled: !root.screen.working
                    label: qsTr("宝宝昵称")
                    text: root.screen.nickname
                    maxLength: 60
                    onChanged: text => root.screen.nickname = text
                }
            }
        }
        TandriFootnote { text: qsTr("记录仅自己可见，家庭分享与社区发布由你另行决定。") }
        TandriFootnote {
            visible: !PlatformCapabilities.cloudMediaUpload
            text: PlatformCapabilities.mediaUploadUnavailable
        }
        TandriProgress {
            Layout.fillWidth: true
            Layout.topMargin: 16
            visible: root.screen.working
            value: root.screen.progress
            semanticLabel: root.screen.step || qsTr("正在准备…")
        }
        TandriFootnote {
            id: step
            visible: root.screen.working
            text: root.screen.step || qsTr("正在准备…")
        }
        Timer { // once it has its place: a small window would not show it
            interval: 0
            running: step.visible
            onTriggered: root.scrollTo(step)
        }
    }
}
