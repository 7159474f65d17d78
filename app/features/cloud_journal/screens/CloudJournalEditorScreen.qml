pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudJournalEditorScreenState screen

    shows: screen

    TandriPage {
        id: page

        anchors.fill: parent
        title: qsTr("写成长日记")
        maxWidth: 720
        actions: TandriIconButton {
            enabled: root.screen.stale || (root.screen.canPublish && !root.screen.saveAsNew)
            icon.name: root.screen.stale ? "refresh" : "check"
            tooltip: root.screen.stale ? qsTr("重新读取草稿") : qsTr("保存日记")
            onClicked: root.screen.stale ? root.screen.reload() : root.screen.publish()
        }
        pinnedBar: Item { // the toolbar stays in sight when the text is scrolled past it
            readonly property real end: page.topPadding + toolbar.y + toolbar.height

            implicitHeight: pinned.implicitHeight + 4
            visible: page.columnView.contentY > end - pinned.height

            CloudEditorToolbar {
                id: pinned
                width: parent.width
                compact: true
                screen: root.screen
                field: body
            }
        }
        bottomBar: TandriSaveBar {
            label: root.screen.stale ? qsTr("重新读取草稿")
                : root.screen.saveAsNew ? qsTr("另存为新日记") : qsTr("保存日记")
            icon: root.screen.stale ? "refresh" : root.screen.saveAsNew ? "content_copy" : "check"
            canSave: root.screen.stale || root.screen.canPublish
            message: root.screen.message
            extra: root.screen.stale ? ways : null
            onSave: root.screen.stale ? root.screen.reload() : root.screen.publish()

            Column {
                id: ways
                visible: root.screen.stale

                TandriTextButton {
                    icon.name: root.screen.copied ? "check" : "content_copy"
                    text: root.screen.copied ? qsTr("已复制") : qsTr("复制当前文字")
                    onClicked: root.screen.copyText()
                }
                TandriTextButton {
                    text: qsTr("返回草稿列表")
                    onClicked: root.screen.leave()
                }
                LiveText {
                    width: parent.width
                    visible: root.screen.copied
                    text: qsTr("当前文字已复制，照片和视频未包含在内。")
                    size: 12
                    color: Theme.palette.textMuted
                }
            }
        }

        UnsavedChangesGuard {
            dirty: root.screen.unkept && root.screen.failed
            onWindowCloses: root.screen.keep()
        }
        BackHandler { onBackRequested: root.screen.leave() }
        Connections {
            target: root.screen
            function onBodyReplaced(text: string): void { body.replaceAll(text) }
            function onBegunAnew(): void {
                body.takeText()
                milestone.takeText()
            }
        }

        Flow {
            Layout.fillWidth: true
            spacing: 12

            TandriActionChip {
                enabled: root.screen.editable
                icon.name: "calendar_today"
                text: root.screen.date
                Accessible.description: qsTr("发生日期")
                onClicked: root.screen.chooseDate()
            }
            JournalDraftStatus {
                icon: root.screen.failed ? "error" : "description"
                color: root.screen.failed ? Theme.palette.alert : Theme.palette.textMuted
                text: root.screen.status
                kept: qsTr("草稿已保存在本机")
                maximumWidth: parent.width
            }
        }
        TandriFootnote {
            visible: root.screen.lacksBaby
            text: qsTr("宝宝档案暂不可用，草稿仅保存在本机。")
        }
        TandriSegmentedButton {
            Layout.topMargin: 12
            enabled: root.screen.editable
            options: root.screen.kinds
            selected: root.screen.kind
            onChosen: kind => root.screen.kind = kind
        }
        CloudEditorToolbar {
            id: toolbar
            Layout.topMargin: 12
            screen: root.screen
            field: body
        }
        JournalInspirationPrompts {
            Layout.topMargin: 16
            visible: root.screen.editable && !root.screen.body.trim()
            onChosen: (text, milestone) => {
                root.screen.suggestMilestone(milestone)
                body.replaceAll(text)
            }
        }
        RichNoteField {
            id: body

            Layout.topMargin: 16
            enabled: root.screen.editable
            text: root.screen.body
            hint: qsTr("今天想记下什么…（支持标题、加粗、高亮、清单与图文混排）")
            minLines: 8
            maxLength: 5000
            onChanged: text => root.screen.body = text
            Component.onCompleted: if (root.screen.isNew) forceActiveFocus(Qt.OtherFocusReason)
        }
        TandriText {
            Layout.alignment: Qt.AlignRight
            text: body.length + "/" + body.maxLength
            size: 12
            color: Theme.palette.textMuted
        }
        Flow {
            Layout.fillWidth: true
            Layout.topMargin: 8
            visible: root.screen.media > 0
            spacing: 8

            TandriText {
                height: 40
                verticalAlignment: Text.AlignVCenter
                text: qsTr("光标处插入附件：")
                size: 12.5
                color: Theme.palette.textMuted
            }
            Repeater {
                model: root.screen.media

                TandriActionChip {
                    required property int index

                    enabled: root.screen.editable
                    icon.name: "add_photo_alternate"
                    text: AppText.fill(qsTr("插图 {0}"), [index + 1])
                    onClicked: body.insertOwnLine("![](media:" + (index + 1) + ")")
                    onDoubleClicked: {} // puts it there once
                }
            }
        }
        TandriDivider {
            Layout.fillWidth: true
            Layout.topMargin: 16
            Layout.bottomMargin: 8
        }
        TandriTextField {
            id: milestone
            enabled: root.screen.editable
            compact: true
            label: qsTr("里程碑（选填）")
            icon: "auto_awesome"
            hint: qsTr("里程碑（可选，如：第一次翻身）")
            maxLength: 60
            countsCodePoints: true
            counted: false
            text: root.screen.milestone
            onChanged: text => root.screen.milestone = text
        }
        CloudAIAttributionView {
            Layout.fillWidth: true
            Layout.topMargin: 12
            attribution: root.screen.attribution
        }
        CloudUploadPanel { editor: root.screen }
        TandriSectionHeader {
            Layout.fillWidth: true
            title: qsTr("时间与隐私")
        }
        TandriGroup {
            Layout.fillWidth: true

            TandriRow {
                leading: TandriIconTile { icon: "calendar_today" }
                title: qsTr("发生日期")
                subtitle: root.screen.date
                tappable: root.screen.editable
                onTap: root.screen.chooseDate()
            }
            TandriRow {
                id: readers

                readonly property bool mothers: root.screen.kind === "mother"
                readonly property var audience: root.screen.audience

                leading: TandriIconTile { icon: readers.audience.family ? "group" : "lock" }
                title: root.screen.readers
                subtitle: mothers ? qsTr("妈妈日记仅本人可见。") : qsTr("选择仅自己、全家或指定成员")
                tappable: root.screen.editable && !mothers
                footer: audience.family ? preview : null
                onTap: root.screen.editAudience()

                JournalAudiencePreview {
                    id: preview
                    forDraft: true
                    audience: root.screen.audience
                }
            }
        }
    }
}
