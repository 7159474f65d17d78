import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudFamilyInvitesScreenState screen
    readonly property bool empty: screen.waiting.count + screen.ended.count === 0

    shows: screen

    TandriPage {
        anchors.fill: parent
        focus: true
        title: qsTr("家庭邀请")
        actions: TandriIconButton {
            enabled: !root.screen.working
            icon.name: "refresh"
            tooltip: qsTr("刷新邀请")
            onClicked: root.screen.refresh()
        }

        TandriCompactHeader {
            eyebrow: qsTr("家庭邀请")
            title: root.screen.name
            subtitle: qsTr("查看邀请的使用情况，管理尚未使用的口令。")
        }
        FamilyActionPanel { Layout.topMargin: 12 }
        TandriFootnote {
            visible: root.screen.held
            text: qsTr("先完成上方的家庭操作，再管理邀请。")
        }
        FamilyLoading {
            load: root.screen.reading
            label: qsTr("正在读取邀请记录")
            onRetry: root.screen.refresh()
        }
        ColumnLayout {
            Layout.fillWidth: true
            visible: root.screen.reading.done
            enabled: visible // the keyboard may still be there
            spacing: 0

            TandriGroup {
                Layout.topMargin: 12
                visible: root.empty

                TandriRow {
                    leading: TandriIconTile { icon: "mail" }
                    title: root.screen.first ? qsTr("还没有邀请记录") : qsTr("这一页没有邀请记录")
                    subtitle: qsTr("可以回到家庭详情，为家人创建邀请。")
                }
            }
            FamilyInviteList {
                screen: root.screen
                invites: root.screen.waiting
                title: qsTr("等待加入")
            }
            FamilyInviteList {
                screen: root.screen
                invites: root.screen.ended
                title: qsTr("已结束的邀请")
            }
            TandriFootnote {
                visible: !root.empty
                text: qsTr("口令只能使用一次；已经加入的成员不会因口令撤销而移除。")
            }
            TandriTextButton {
                Layout.topMargin: 12
                visible: root.screen.more
                enabled: !root.screen.working
                icon.name: "arrow_forward"
                text: qsTr("更多邀请")
                onClicked: root.screen.openMore()
            }
        }
    }
}
