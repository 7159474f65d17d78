import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property JournalExportDialogState screen

    title: qsTr("导出私密成长记录")
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            onClicked: root.screen.close()
        },
        TandriFilledButton {
            text: qsTr("生成导出包")
            onClicked: root.screen.close(sources.value)
        }
    ]

    TandriText {
        Layout.fillWidth: true
        text: AppText.fill(qsTr("将导出 {0} 条记录及当前附件。视频可能包含定位信息，导出包不加密，请选择可信的保存位置。"), [root.screen.entries])
        lineFactor: 1.55
        color: Theme.palette.textMuted
    }
    TandriCheckboxListTile {
        id: sources
        Layout.fillWidth: true
        Layout.topMargin: 12
        visible: root.screen.hasSources
        controlAtEnd: true
        contentPadding: 0
        title: qsTr("同时备份编辑前照片")
        subtitle: qsTr("包含未裁剪、未遮挡的副本，请勿直接分享给他人。")
        onChanged: value => sources.value = value
    }
}
