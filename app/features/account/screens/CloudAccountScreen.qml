import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CloudAccountScreenState screen
    readonly property int view: screen.view
    readonly property bool signedIn: view === CloudAccountScreenState.SignedIn
    readonly property bool finishing: view === CloudAccountScreenState.Finishing
    readonly property bool informs: !finishing && view !== CloudAccountScreenState.NoService
        && view !== CloudAccountScreenState.NoKeyring

    title: root.screen.setupMode ? qsTr("登录账号") : qsTr("账号与云同步")
    maxWidth: 560
    actions: LanguageSetting {
        visible: root.screen.setupMode
        compact: true
    }
    loads: root.screen
    loadError: qsTr("暂时无法读取账户")
    retryLabel: qsTr("重新读取账户")

    CloudWelcomeCard { visible: !root.finishing && !root.signedIn }
    StageHero {
        visible: root.signedIn
        eyebrow: qsTr("账号与云同步")
        title: root.screen.verified ? qsTr("账户已连接") : qsTr("账户待验证")
        subtitle: AppText.fill(qsTr("会话至 {0}"), [root.screen.expiry])
        illustration: "assets/illustrations/tandri_care_support.png"
    }
    AccountProgress {
        Layout.topMargin: 6
        Layout.bottomMargin: 6
        running: root.informs && root.screen.busy
    }
    TandriSurface {
        Layout.fillWidth: true
        Layout.bottomMargin: 16
        visible: root.informs && message.text
        implicitHeight: message.height + 24
        radius: 14
        color: Theme.palette.muted

        LiveText {
            id: message
            x: 16
            y: 12
            width: parent.width - 32
            text: root.screen.message
            size: 13
            lineFactor: 1.5
            color: Theme.palette.textMuted
            onTextChanged: if (message.text) root.columnView.contentY = 0 // else a small window would not show it
        }
    }
    CloudDeletionSection {
        Layout.bottomMargin: 16
        visible: root.informs && root.screen.hasReceipt
    }

    Column {
        Layout.fillWidth: true
        Layout.topMargin: 96
        visible: root.finishing
        spacing: 16

        TandriProgress {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 200
            semanticLabel: goingOn.text
        }
        LiveText {
            id: goingOn
            width: parent.width
            text: qsTr("登录成功，正在为你自动同步…")
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignHCenter
        }
    }
    TandriFootnote {
        visible: root.view === CloudAccountScreenState.NoService
        text: qsTr("当前版本仅本机保存，云端同步尚未配置。")
    }
    ColumnLayout {
        visible: root.view === CloudAccountScreenState.NoKeyring

        TandriFootnote {
            text: qsTr("这台电脑没有密码保管服务（如 GNOME 密钥环或 KWallet），登录凭证无处安全保存，因此不能登录。安装后请重新读取。本机记录不受影响。")
        }
        TandriTextButton {
            icon.name: "refresh"
            text: qsTr("重新读取账户")
            onClicked: root.screen.readAgain()
        }
    }
    TandriProgress {
        Layout.fillWidth: true
        visible: root.view === CloudAccountScreenState.ReadingReceipt
        semanticLabel: qsTr("正在读取注销回执")
    }
    ColumnLayout {
        visible: root.view === CloudAccountScreenState.ReceiptUnread

        TandriFootnote { text: qsTr("注销回执暂时无法读取。请先解锁设备并重新读取，避免遗漏原申请。") }
        TandriTextButton {
            icon.name: "refresh"
            text: qsTr("重新读取注销回执")
            onClicked: root.screen.readAgain()
        }
    }
    TandriFootnote {
        visible: root.view === CloudAccountScreenState.BeingDeleted
        text: qsTr("此处只核对原注销申请；本机日记和照护记录继续保留。")
    }
    TandriTextButton { // the keyring may have been unlocked meanwhile: then nothing need be cleared
        Layout.bottomMargin: 12
        visible: root.view === CloudAccountScreenState.Residue && !root.screen.account
        enabled: !root.screen.busy
        icon.name: "refresh"
        text: qsTr("重新读取账户")
        onClicked: root.screen.readAgain()
    }
    TandriSectionHeader {
        visible: root.view === CloudAccountScreenState.Residue
        topPadding: 4
        title: qsTr("登录凭证")
    }
    TandriGroup {
        visible: root.view === CloudAccountScreenState.Residue
        padding: 16
        divided: false

        TandriText {
            width: parent.width
            below: 16
            text: qsTr("云端空间已锁定，本机日记与草稿仍保留。")
        }
        TandriFilledButton {
            width: parent.width
            enabled: !root.screen.busy
            icon.name: "lock_reset"
            text: qsTr("清除残留登录凭证")
            onClicked: root.screen.clearCredentials()
        }
    }
    Loader { // passwords go with the form
        Layout.fillWidth: true
        active: root.view === CloudAccountScreenState.SignedOut
        visible: active
        sourceComponent: TandriGroup {
            padding: 16
            EmailAuthForm { width: parent.width }
        }
        onLoaded: focus = true // typing can begin, unless the user is at another control
    }
    TandriFootnote {
        visible: root.view === CloudAccountScreenState.SignedOut
        text: root.screen.setupMode ? PlatformCapabilities.withMediaNotice(qsTr("登录后，所有记录将自动同步到你的个人私密云端。"))
            : qsTr("登录状态用于管理个人账户与云端同步。")
    }
    SignedInAccount {
        visible: root.signedIn
        screen: root.screen
    }
}
