import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudConflictScreenState screen
    readonly property var here: screen.here

    shows: screen

    TandriPage {
        anchors.fill: parent
        title: qsTr("修改对照")
        maxWidth: 680
        loads: root.screen
        loadError: qsTr("暂时无法读取同步状态")

        UnsavedChangesGuard { dirty: root.screen.edited }
        TandriText {
            Layout.fillWidth: true
            Layout.topMargin: 24
            visible: !root.screen.conflicting
            text: qsTr("当前没有待处理的冲突")
            horizontalAlignment: Text.AlignHCenter
        }
        Column {
            Layout.fillWidth: true
            visible: root.screen.conflicting
            spacing: 10

            TandriEditorHeader {
                width: parent.width
                icon: "compare_arrows"
                title: qsTr("两份内容不一致")
                subtitle: qsTr("选择保留哪一份，或合并正文后保存。")
                tint: Theme.palette.tertiarySoft
                foreground: Theme.palette.tertiary
            }
            TandriText {
                width: parent.width
                visible: text
                text: root.screen.readers
            }
            TandriSectionHeader {
                width: parent.width
                topPadding: 14
                bottomPadding: 0
                title: qsTr("本机这份")
            }
            VersionCard {
                width: parent.width
                color: Theme.palette.primarySoft
                version: root.here
                media: root.screen.mediaHere
            }
            TandriCheckboxListTile {
                width: parent.width
                visible: root.screen.deletedInCloud
                title: qsTr("我确认恢复云端已删除的记录")
                value: root.screen.restores
                onChanged: value => root.screen.restores = value
            }
            TandriOutlinedButton {
                width: Math.min(implicitWidth, parent.width)
                enabled: root.screen.keepable
                icon.name: "smartphone"
                text: qsTr("采用本机这份")
                onClicked: root.screen.keepThis()
            }
            TandriSectionHeader {
                width: parent.width
                topPadding: 14
                bottomPadding: 0
                title: qsTr("云端这份")
            }
            VersionCard {
                width: parent.width
                color: Theme.palette.secondarySoft
                version: root.screen.cloud
                media: root.screen.mediaInCloud
            }
            TandriOutlinedButton {
                width: Math.min(implicitWidth, parent.width)
                icon.name: "cloud_done"
                text: qsTr("采用云端这份")
                onClicked: root.screen.takeCloud()
            }
        }
        TandriFormSection { // what was typed stays, also when the conflict has gone meanwhile
            visible: root.screen.conflicting || root.screen.edited
            title: qsTr("合并正文")

            TandriTextField {
                width: parent.width
                label: qsTr("合并后的正文")
                text: root.screen.merged
                minLines: 5
                maxLines: 0
                maxLength: 5000
                countsCodePoints: true
                onChanged: text => root.screen.merged = text
            }
            Item {
                width: parent.width
                height: 12
            }
        }
        TandriFilledButton {
            Layout.topMargin: 12
            visible: root.screen.conflicting
            enabled: root.screen.mergeable
            icon.name: "merge"
            text: root.screen.mediaHere.ids.length ? qsTr("采用合并正文与本机附件") : qsTr("采用合并内容")
            onClicked: root.screen.merge()
        }
    }
}
