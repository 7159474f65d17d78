import QtQuick
import QtQuick.Layouts
import Tandri

// The family change that is kept, at the top of each page on families: one that nobody knows the outcome of can
// be sent again, one that has ended stays until it is put away. Of an invitation it has the code.
ColumnLayout {
    id: root

    readonly property string shown: action.reading.done ? action.key : ""
    property string seen

    signal joined() // the account has accepted an invitation

    onShownChanged: if (shown && shown !== seen) {
        seen = shown
        if (ScreenView.route?.top) title.forceActiveFocus(Qt.OtherFocusReason) // it comes into view
    }

    Layout.fillWidth: true
    visible: action.kept || !action.reading.done
    spacing: 0

    PendingFamilyAction {
        id: action
        onJoined: root.joined()
    }
    FamilyLoading {
        load: action.reading
        label: qsTr("核对家庭操作")
        onRetry: action.readAgain()
    }
    TandriSurface {
        Layout.fillWidth: true
        visible: action.kept && action.reading.done
        implicitHeight: content.implicitHeight + 28
        radius: 20
        color: Theme.palette.adaptCardSurface(action.refused ? "#f7e8ec" : "#faf2dc")

        ColumnLayout {
            id: content
            x: 16
            y: 16
            width: parent.width - 32
            spacing: 8

            LiveText {
                id: title
                Layout.fillWidth: true
                text: action.title
                size: 15
                weight: 600
            }
            TandriText {
                Layout.fillWidth: true
                text: action.message
                size: 13
            }
            TandriProgress {
                Layout.fillWidth: true
                visible: action.working
                semanticLabel: qsTr("核对家庭操作")
            }
            InvitationReceipt {
                visible: action.invites
                action: action
            }
            TandriTextButton {
                Layout.leftMargin: -8
                enabled: !action.working
                icon.name: action.settled ? "check" : "refresh"
                text: action.settled ? qsTr("完成") : qsTr("重试原操作")
                onClicked: action.proceed()
            }
        }
    }
}
