pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudFamilyDraftScreenState screen

    readonly property var row: screen.row

    shows: screen

    TandriPage {
        anchors.fill: parent
        title: qsTr("草稿预览")
        spacing: 12
        loads: root.screen
        loadError: qsTr("暂时无法读取草稿，请重试。")
        retryLabel: qsTr("重新读取草稿")
        bottomBar: root.screen.inPlace ? bar : null

        TandriSaveBar {
            id: bar
            visible: root.screen.inPlace
            icon: "edit"
            label: root.screen.working ? qsTr("正在核对权限")
                : root.screen.message ? qsTr("重新核对并继续") : qsTr("继续编辑")
            canSave: !root.screen.working
            message: root.screen.message
            extra: root.screen.message ? copy : null
            onSave: root.screen.resume()

            TandriTextButton {
                id: copy
                visible: root.screen.message
                icon.name: "content_copy"
                text: qsTr("复制文字副本")
                onClicked: root.screen.copyText()
            }
        }
        JournalReadingContent {
            visible: root.screen.inPlace
            dateLabel: root.screen.date
            metaLabel: qsTr("草稿保存在此设备")
            milestone: root.screen.milestone
            body: root.screen.body
            media: root.screen.media.ids
            mediaView: CloudInlineMediaCard { media: root.screen.media }
            onOpenLink: address => root.screen.openAddress(address)
        }
        TandriGroup {
            visible: root.screen.inPlace
            padding: 16
            divided: false

            JournalVisibilityBadge {
                width: Math.min(implicitWidth, parent.width)
                text: root.row.badge ?? ""
                icon: root.row.badgeIcon ?? ""
            }
            Item {
                width: 1
                height: 12
            }
            JournalAudiencePreview {
                width: parent.width
                forDraft: true
                audience: root.screen.audience
            }
            TandriText {
                width: parent.width
                above: 12
                text: root.screen.isNew ? qsTr("这篇草稿尚未发布，家人还看不到。继续编辑后，可在保存前确认可见范围。")
                    : qsTr("这份修改尚未发布。已有日记仍按上次云端确认的范围可见，继续编辑不会立即替换它。")
                size: 13
                color: Theme.palette.textMuted
            }
        }
        ColumnLayout {
            visible: !root.screen.inPlace
            spacing: 12

            StageHero {
                eyebrow: qsTr("我的草稿")
                title: root.screen.exists ? qsTr("草稿的归属已变化") : qsTr("这份草稿已结束")
                subtitle: root.screen.exists ? qsTr("可前往个人草稿继续查看，不会自动改回家庭范围。")
                    : qsTr("可能已经保存为回忆或被丢弃。返回列表查看最新状态。")
                illustration: "assets/illustrations/tandri_memory_book.png"
            }
            TandriFilledButton {
                visible: root.screen.exists
                text: qsTr("前往个人草稿")
                onClicked: root.screen.openPersonalDrafts()
            }
            TandriFilledButton {
                visible: !root.screen.exists && root.screen.published
                text: qsTr("查看保存的回忆")
                onClicked: root.screen.openPublished()
            }
            TandriTextButton {
                text: qsTr("返回草稿列表")
                onClicked: root.screen.close()
            }
        }
    }
}
