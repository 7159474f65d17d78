import QtQuick
import QtQuick.Layouts
import Tandri

// Where somebody signs in, registers or gets a new password. What is typed stays until that has worked.
ColumnLayout {
    id: root

    readonly property bool login: auth.flow === EmailAuth.Login
    property bool masked: true

    component Field: TandriTextFormField {
        id: input

        required property EmailAuth auth
        required property int field

        Layout.bottomMargin: 12
        enabled: !auth.busy
        text: auth.texts[field]
        error: auth.errors[field]
        enterKey: Qt.EnterKeyGo
        onChanged: text => auth.type(field, text)
        onSubmitted: auth.enter()

        Connections {
            target: input.auth
            function onAsks(field) { if (field === input.field) input.forceActiveFocus(Qt.TabFocusReason) }
            function onRefused(field) {
                if (field !== input.field) return
                input.forceActiveFocus(Qt.TabFocusReason)
                input.selectAll() // also if it has had the focus all the time
            }
            function onEmptied() { input.takeText() }
        }
    }
    component Secret: Field {
        inputMethodHints: Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
    }

    spacing: 0

    EmailAuth {
        id: auth
        onAsksForCode: send.forceActiveFocus(Qt.TabFocusReason)
    }

    TandriText {
        Layout.fillWidth: true
        Layout.bottomMargin: 16
        text: root.login ? qsTr("邮箱登录") : auth.flow === EmailAuth.Register ? qsTr("注册云端账户") : qsTr("找回密码")
        textStyle: TextStyle.TitleLarge
        Accessible.role: Accessible.Heading
    }
    Field {
        auth: auth
        field: EmailAuth.Email
        focus: true
        label: qsTr("邮箱")
        inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
    }
    Secret {
        id: secret
        auth: auth
        field: EmailAuth.Password
        label: auth.flow === EmailAuth.Reset ? qsTr("新密码") : qsTr("密码")
        note: qsTr("至少 12 个字符，支持密码管理器")
        masked: root.masked
        trailing: TandriInputIconButton {
            icon.name: root.masked ? "visibility" : "visibility_off"
            tooltip: root.masked ? qsTr("显示密码") : qsTr("隐藏密码")
            // Neither a click nor Tab takes the focus of who types on; Shift+Tab stops here.
            focusPolicy: secret.input?.activeFocus ? Qt.NoFocus : Qt.TabFocus
            onClicked: root.masked = !root.masked
        }
    }
    Secret {
        auth: auth
        field: EmailAuth.Confirmation
        visible: !root.login
        label: qsTr("确认密码")
        masked: root.masked
    }
    Field {
        auth: auth
        field: EmailAuth.Code
        visible: !root.login
        Layout.bottomMargin: 8
        label: qsTr("邮箱验证码")
        digitsOnly: true
        maxLength: 6
    }
    TandriOutlinedButton {
        id: send
        Layout.bottomMargin: 12
        visible: !root.login
        enabled: auth.canSendCode
        text: auth.sendLabel
        onClicked: auth.sendCode()
    }
    LiveText {
        Layout.fillWidth: true
        Layout.bottomMargin: 12
        visible: text
        text: auth.message
    }
    AccountProgress {
        Layout.bottomMargin: 10
        running: auth.working
    }
    TandriFilledButton {
        expands: true
        enabled: !auth.busy
        text: root.login ? qsTr("登录") : auth.flow === EmailAuth.Register ? qsTr("验证邮箱并注册") : qsTr("重置密码")
        onClicked: auth.submit()
    }
    GridLayout {
        Layout.alignment: Qt.AlignHCenter
        columns: root.width < 280 * Theme.textFactor ? 1 : 2 // large texts need the room
        columnSpacing: 8
        rowSpacing: 0
        enabled: !auth.busy

        TandriTextButton {
            Layout.alignment: Qt.AlignHCenter
            visible: root.login
            text: qsTr("注册账户")
            onClicked: auth.flow = EmailAuth.Register
        }
        TandriTextButton {
            Layout.alignment: Qt.AlignHCenter
            visible: root.login
            text: qsTr("忘记密码")
            onClicked: auth.flow = EmailAuth.Reset
        }
        TandriTextButton {
            Layout.alignment: Qt.AlignHCenter
            visible: !root.login
            text: qsTr("返回登录")
            onClicked: auth.flow = EmailAuth.Login
        }
    }
}
