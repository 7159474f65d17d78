import QtQuick
import QtQuick.Layouts
import Tandri

// What can be done with an entry that is read.
ColumnLayout {
    id: root

    required property CloudJournalDetailScreenState screen

    visible: screen.mine || screen.shareable
    spacing: 8

    TandriOutlinedButton {
        visible: root.screen.mine && !root.screen.trashed
        icon.name: "content_copy"
        text: qsTr("复制文字副本")
        onClicked: root.screen.copyText()
    }
    TandriSectionHeader {
        Layout.fillWidth: true
        title: qsTr("管理这篇回忆")
    }
    TandriOutlinedButton {
        visible: root.screen.shareable
        icon.name: "visibility"
        text: root.screen.mine ? qsTr("分享范围") : qsTr("家庭展示")
        onClicked: root.screen.share()
    }
    TandriOutlinedButton {
        visible: root.screen.mine && root.screen.ownBaby && root.screen.missing
        enabled: !root.screen.recovering
        icon.name: "content_copy"
        text: qsTr("另存为新日记")
        onClicked: root.screen.saveAsNew()
    }
    TandriOutlinedButton {
        visible: root.screen.editable
        icon.name: "edit"
        text: qsTr("编辑")
        onClicked: root.screen.edit()
    }
    TandriTextButton {
        visible: root.screen.movable
        enabled: !root.screen.erasing
        icon.name: root.screen.trashed ? "restore_from_trash" : "delete"
        text: root.screen.trashed ? qsTr("恢复记录") : qsTr("移入回收站")
        onClicked: root.screen.move()
    }
    TandriOutlinedButton {
        visible: root.screen.erasable
        enabled: !root.screen.working
        icon.name: "delete_forever"
        text: qsTr("永久删除云端副本")
        onClicked: root.screen.erase()
    }
    RowLayout {
        Layout.fillWidth: true
        visible: root.screen.erasing
        spacing: 12

        TandriSpinner { radius: 8 }
        LiveText {
            Layout.fillWidth: true
            text: root.screen.erasing ? qsTr("正在提交删除并清理本机副本…") : ""
            size: 13
            color: Theme.palette.textMuted
        }
    }
}
