import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudDraftAudienceScreenState screen

    shows: screen

    TandriPage {
        anchors.fill: parent
        title: qsTr("谁可以看")
        maxWidth: 680
        bottomBar: TandriSaveBar {
            label: qsTr("保存可见范围")
            icon: "check"
            canSave: root.screen.canSave
            message: root.screen.message
            onSave: root.screen.save()
        }

        UnsavedChangesGuard {
            dirty: root.screen.dirty
            busy: root.screen.working
        }
        StageHero {
            eyebrow: qsTr("发布前先选好")
            title: root.screen.label
            subtitle: qsTr("为这篇回忆，留出合适的空间。")
            illustration: "assets/illustrations/tandri_memory_book.png"
        }
        JournalAudienceFields {
            enabled: !root.screen.working
            form: root.screen.form
        }
        TandriFootnote { text: qsTr("这里只保存草稿的可见范围，发布并同步后才会分享。") }
        TandriProgress {
            Layout.fillWidth: true
            Layout.topMargin: 12
            visible: root.screen.working
            semanticLabel: qsTr("正在保存可见范围")
        }
    }
}
