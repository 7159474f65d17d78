import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property AppModeChoiceScreenState screen

    titleBar: false
    maxWidth: 560

    Flow { // the picker moves under the mark when the window is narrow
        Layout.fillWidth: true
        spacing: 12
        TandriWordmark { id: wordmark }
        Item {
            width: Math.max(0, parent.width - wordmark.width - language.width - 24)
            height: 1
            visible: width > 0
        }
        LanguageSetting { id: language }
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 28
        text: qsTr("让记录，有个安心的家")
        textStyle: TextStyle.HeadlineMedium
        Accessible.role: Accessible.Heading
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 6
        text: qsTr("选择适合你的使用方式")
        color: Theme.palette.textMuted
    }
    AppModeCard {
        Layout.fillWidth: true
        Layout.topMargin: 20
        eyebrow: qsTr("免注册")
        title: qsTr("先直接用")
        body: root.screen.cloudAvailable ? qsTr("无需登录即可开始记录，资料安静保存在这台设备。之后随时登录账号，就能自动同步到云端。")
            : qsTr("无需登录即可开始记录，资料安静保存在这台设备。")
        image: "qrc:/assets/illustrations/tandri_daily_journal.png"
        tint: Theme.palette.primarySoft
        accent: Theme.palette.primary
        action: TandriOutlinedButton {
            expands: true
            icon.name: "smartphone"
            text: qsTr("先直接用")
            enabled: !root.screen.working
            onClicked: root.screen.useLocally()
        }
    }
    AppModeCard {
        Layout.fillWidth: true
        Layout.topMargin: 16
        eyebrow: qsTr("多设备自动同步")
        title: qsTr("登录同步")
        body: qsTr("登录后，所有日常照护、成长回忆与照片视频都会自动备份到云端，换手机不丢记录。")
        image: "qrc:/assets/illustrations/tandri_care_support.png"
        tint: Theme.palette.secondarySoft
        accent: Theme.palette.secondary
        notice: !root.screen.cloudAvailable ? qsTr("此版本尚未开放云端同步，可先直接使用。")
            : PlatformCapabilities.cloudMediaUpload ? "" : PlatformCapabilities.mediaUploadUnavailable
        action: TandriFilledButton {
            expands: true
            icon.name: "cloud"
            text: qsTr("登录账号")
            enabled: root.screen.cloudAvailable && !root.screen.working
            onClicked: root.screen.signIn()
        }
    }
    TandriProgress {
        Layout.fillWidth: true
        Layout.topMargin: 12
        visible: root.screen.working
    }
    RowLayout {
        Layout.fillWidth: true
        Layout.topMargin: 18
        spacing: 8
        TandriIcon {
            Layout.alignment: Qt.AlignTop
            Layout.topMargin: 3
            name: "lock"
            size: 15
            color: Theme.palette.primary
        }
        TandriText {
            Layout.fillWidth: true
            text: qsTr("选择不会删除已有记录。云端同步不等于公开分享，家人访问和社区发布仍由你决定。")
            size: 12.5
            lineFactor: 1.6
            color: Theme.palette.textMuted
        }
    }
}
