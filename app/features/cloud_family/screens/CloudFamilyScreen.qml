pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudFamilyScreenState screen

    shows: screen

    TandriPage {
        anchors.fill: parent
        focus: true
        title: qsTr("我的家庭")
        actions: TandriIconButton {
            icon.name: "refresh"
            tooltip: qsTr("刷新家庭")
            onClicked: root.screen.refresh()
        }

        TandriCompactHeader {
            eyebrow: qsTr("我的家庭")
            title: qsTr("一起珍藏")
            subtitle: qsTr("和亲近的人，分享成长。")
        }
        FamilyActionPanel { Layout.topMargin: 12 }
        FamilyLoading {
            load: root.screen.reading
            onRetry: root.screen.refresh()
        }
        ColumnLayout {
            Layout.fillWidth: true
            visible: root.screen.reading.done
            enabled: visible // the keyboard may still be there
            spacing: 0

            TandriSectionHeader { title: qsTr("已加入的家庭") }
            TandriGroup {
                Layout.bottomMargin: 16

                TandriRow {
                    visible: root.screen.families.count === 0
                    leading: TandriIconTile { icon: "diversity_3" }
                    title: qsTr("还没有加入家庭")
                    subtitle: qsTr("创建家庭，或用家人发来的邀请口令加入。")
                }
                LazyColumn {
                    width: parent.width
                    model: root.screen.families

                    delegate: LazyRow { // { id, name, role }
                        leading: TandriIconTile { icon: "diversity_3" }
                        title: row.name
                        subtitle: row.role
                        tappable: true
                        onTap: root.screen.openFamily(row.id)
                    }
                }
            }
            TandriOutlinedButton {
                Layout.bottomMargin: 10
                visible: root.screen.creatable
                enabled: visible && !root.screen.working // the keyboard may still be there
                icon.name: "group_add"
                text: qsTr("创建家庭")
                onClicked: root.screen.create()
            }
            TandriTextButton {
                Layout.bottomMargin: 10
                visible: root.screen.needsBaby
                enabled: visible
                icon.name: "person_add"
                text: qsTr("设置宝宝档案")
                onClicked: root.screen.openSyncCentre()
            }
            TandriFilledButton {
                icon.name: "mail"
                text: qsTr("使用邀请口令加入")
                onClicked: root.screen.join()
            }
        }
    }
}
