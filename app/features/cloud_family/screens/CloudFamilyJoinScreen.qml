import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudFamilyJoinScreenState screen
    readonly property var offer: screen.offer // { family, baby, … }

    shows: screen

    TandriPage {
        id: page
        anchors.fill: parent
        focus: true
        title: qsTr("加入家庭")
        bottomBar: TandriSaveBar {
            label: root.screen.action
            icon: root.screen.offered ? "check" : "checklist"
            canSave: root.screen.ready && root.screen.code.trim() && !unread.running
            message: root.screen.offered ? root.screen.error : ""
            onSave: root.screen.proceed()
        }

        BackHandler {
            enabled: root.screen.joining || root.screen.offered && !root.screen.held
            onBackRequested: root.screen.goBack()
        }
        Connections {
            target: root.screen
            function onStepChanged() {
                page.scrollTo(header)
                const next = root.screen.offered ? header : form.field // Enter must not accept what nobody has read
                next.forceActiveFocus(Qt.OtherFocusReason)
                if (root.screen.offered)
                    unread.restart()
            }
        }
        Timer { // nor must one more click, on the button that has just asked for it
            id: unread
            interval: 1000
        }
        TandriCompactHeader {
            id: header
            eyebrow: root.screen.offered ? qsTr("第 2 步，共 2 步") : qsTr("第 1 步，共 2 步")
            title: root.screen.offered ? root.offer.family ?? "" : qsTr("一起珍藏")
            subtitle: root.screen.offered ? root.offer.baby ?? "" : qsTr("粘贴口令，先核对家庭和权限。")
        }
        FamilyActionPanel {
            Layout.topMargin: 12
            onJoined: root.screen.close(true)
        }
        TandriFootnote {
            visible: root.screen.held
            text: qsTr("先核对上方的家庭操作，确认结果后再继续。")
        }
        InvitationCodeForm {
            id: form
            visible: !root.screen.offered
            screen: root.screen
            Component.onCompleted: field.forceActiveFocus() // whoever comes has the code at hand
        }
        InvitationOffer {
            visible: root.screen.offered
            screen: root.screen
        }
        TandriProgress {
            Layout.fillWidth: true
            Layout.topMargin: 16
            visible: root.screen.working
            semanticLabel: qsTr("正在核对邀请")
        }
    }
}
