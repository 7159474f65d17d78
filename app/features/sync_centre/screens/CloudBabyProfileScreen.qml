import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudBabyProfileScreenState screen
    readonly property var profile: screen.profile

    shows: screen

    TandriPage {
        anchors.fill: parent
        title: qsTr("宝宝档案", "one")
        maxWidth: 680
        loads: root.screen
        loadError: qsTr("档案暂不可访问")

        TandriFootnote {
            visible: !root.screen.known
            text: qsTr("档案暂不可访问")
        }
        StageHero {
            visible: root.screen.known
            eyebrow: root.screen.own ? qsTr("本人档案") : qsTr("家庭档案")
            title: root.profile.name ?? ""
            subtitle: root.screen.own ? qsTr("岚栖认识，岚栖长大。") : qsTr("家人共享的宝宝档案")
            illustration: "assets/illustrations/tandri_baby_growth.png"
            tint: Theme.palette.tertiarySoft
        }
        TandriSectionHeader {
            visible: root.screen.known
            title: qsTr("档案信息")
        }
        CloudBabyFields {
            visible: root.screen.known
            profile: root.profile
        }
        Item { // keeps its place: what is below must not move under the mouse
            Layout.fillWidth: true
            implicitHeight: 18

            TandriProgress {
                y: 12
                width: parent.width
                visible: root.screen.busy
                semanticLabel: qsTr("正在处理同步")
            }
        }
        TandriFootnote {
            visible: root.screen.known && !root.screen.own
            text: qsTr("宝宝档案仅由创建者修改。")
        }
        TandriFootnote {
            visible: text
            text: root.screen.pending
        }
        TandriFilledButton {
            Layout.topMargin: 16
            visible: root.screen.editable
            enabled: root.screen.writable
            icon.name: "edit"
            text: qsTr("修改档案")
            onClicked: root.screen.edit()
        }
        TandriFootnote {
            visible: root.screen.editable
            text: qsTr("修改会同步给有权查看档案的家人，不会改写照护记录或系统提醒。")
        }
        TandriTextButton {
            Layout.topMargin: 8
            visible: root.screen.sendable
            enabled: root.screen.writable
            icon.name: "refresh"
            text: qsTr("重试档案上传")
            onClicked: root.screen.sendAgain()
        }
        CloudBabyConflict {
            visible: root.screen.conflicting
            screen: root.screen
        }
    }
}
