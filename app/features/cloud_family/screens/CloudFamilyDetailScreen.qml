import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudFamilyDetailScreenState screen

    shows: screen

    TandriPage {
        anchors.fill: parent
        focus: true
        title: qsTr("家庭空间")
        actions: TandriIconButton {
            icon.name: "refresh"
            tooltip: qsTr("刷新家庭")
            onClicked: root.screen.refresh()
        }

        FamilyActionPanel { Layout.bottomMargin: 12 }
        FamilyLoading {
            load: root.screen.reading
            onRetry: root.screen.refresh()
        }
        TandriText {
            Layout.fillWidth: true
            visible: root.screen.reading.done && !root.screen.member
            text: qsTr("此家庭已不可访问。本人日记和草稿仍保留在原账户。")
        }
        ColumnLayout {
            Layout.fillWidth: true
            visible: root.screen.reading.done && root.screen.member
            enabled: visible // the keyboard may still be there
            spacing: 0

            TandriCompactHeader {
                eyebrow: qsTr("家庭空间")
                title: root.screen.name
                subtitle: root.screen.role
            }
            TandriProgress {
                Layout.fillWidth: true
                Layout.topMargin: 12
                visible: root.screen.working
                semanticLabel: qsTr("核对家庭操作")
            }
            TandriFilledButton {
                Layout.topMargin: 12
                visible: root.screen.canWrite
                enabled: !root.screen.working
                icon.name: "edit"
                text: qsTr("写家庭日记")
                onClicked: root.screen.write()
            }
            TandriOutlinedButton {
                Layout.topMargin: 10
                icon.name: "auto_stories"
                text: qsTr("查看成长记录")
                onClicked: root.screen.openJournal()
            }
            FamilyMembers { screen: root.screen }
            FamilyManagement {
                visible: root.screen.owner
                screen: root.screen
            }
            TandriTextButton {
                Layout.topMargin: 24
                enabled: !root.screen.working
                icon.name: root.screen.owner ? "group_off" : "logout"
                text: root.screen.owner ? qsTr("关闭家庭") : qsTr("退出家庭")
                onClicked: root.screen.owner ? root.screen.closeFamily() : root.screen.leaveFamily()
            }
        }
    }
}
