import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudJournalSharingScreenState screen

    readonly property bool chooses: screen.mine && !screen.missing

    shows: screen

    TandriPage {
        anchors.fill: parent
        title: root.screen.mine ? qsTr("分享范围") : qsTr("家庭展示")
        loads: root.screen
        loadError: qsTr("暂时无法读取云端空间")
        bottomBar: root.chooses ? bar : null

        TandriSaveBar {
            id: bar
            visible: root.chooses
            label: qsTr("保存分享范围")
            icon: "check"
            canSave: root.screen.canSave
            message: root.screen.message
            extra: root.screen.stale ? again : null
            onSave: root.screen.save()

            TandriTextButton {
                id: again
                visible: root.screen.stale
                enabled: !root.screen.working
                icon.name: "refresh"
                text: qsTr("重新读取已保存范围")
                onClicked: root.screen.reload()
            }
        }
        UnsavedChangesGuard {
            dirty: root.chooses && root.screen.dirty
            busy: root.screen.working
        }
        TandriText {
            Layout.fillWidth: true
            Layout.topMargin: 24
            visible: text
            text: root.screen.missing
            horizontalAlignment: Text.AlignHCenter
        }
        ColumnLayout {
            visible: !root.screen.missing
            spacing: 0

            TandriCompactHeader {
                eyebrow: root.screen.mine ? qsTr("分享范围") : qsTr("家庭展示")
                title: root.screen.label
                subtitle: qsTr("每一份回忆，都有去处。")
            }
            FamilyActionPanel { Layout.topMargin: 12 }
            TandriSectionHeader { title: qsTr("日记内容") }
            TandriGroup {
                padding: 16
                divided: false

                TandriText {
                    width: parent.width
                    text: root.screen.name
                    size: 15
                    weight: 600
                }
                TandriText {
                    width: parent.width
                    above: 8
                    visible: text
                    text: root.screen.body
                    written: true
                    maximumLineCount: 4
                }
                CloudAIAttributionView {
                    width: parent.width
                    attribution: root.screen.attribution
                }
            }
            TandriSectionHeader {
                visible: panel.visible
                title: qsTr("保存与生效")
            }
            JournalVisibilityPanel {
                id: panel
                visible: visibility.attention ?? false
                visibility: root.screen.visibility
                leads: !root.screen.working
                onOpenSync: root.screen.openSync()
            }
            JournalAudienceFields {
                visible: root.screen.mine
                enabled: root.screen.editable
                form: root.screen.form
            }
            TandriFootnote {
                visible: root.screen.mine
                text: qsTr("仅更改这条日记，同步后生效。其他记录不会自动分享；已下载或截图的副本无法远程收回。")
            }
            TandriProgress {
                Layout.fillWidth: true
                Layout.topMargin: 12
                visible: root.screen.saving
                semanticLabel: qsTr("正在保存可见范围")
            }
            TandriFootnote {
                visible: !root.screen.mine
                text: root.screen.canWithdraw ? qsTr("只能撤回这条日记在家庭中的展示，不会改写或删除作者的私人内容。")
                    : qsTr("这是家人的共享日记。只有作者可以修改，管理者可以撤回家庭展示。")
            }
            TandriOutlinedButton {
                Layout.topMargin: 16
                visible: root.screen.canWithdraw
                enabled: !root.screen.working
                icon.name: "visibility_off"
                text: qsTr("撤回家庭展示")
                onClicked: root.screen.withdraw()
            }
        }
    }
}
