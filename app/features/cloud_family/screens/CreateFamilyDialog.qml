import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property CreateFamilyDialogState screen

    title: qsTr("创建家庭")
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            onClicked: root.screen.close()
        },
        TandriFilledButton {
            text: qsTr("确认创建")
            onClicked: root.screen.create()
        }
    ]

    UnsavedChangesGuard { dirty: root.screen.dirty }
    TandriTextFormField {
        focus: true
        label: qsTr("家庭名称")
        text: root.screen.name
        error: root.screen.nameError
        maxLength: 60
        countsCodePoints: true
        onChanged: text => root.screen.name = text
    }
    TandriSelect {
        Layout.fillWidth: true
        Layout.topMargin: 16
        label: qsTr("宝宝")
        options: root.screen.babies
        value: root.screen.baby
        onChanged: value => root.screen.baby = value
    }
    TandriText {
        Layout.fillWidth: true
        above: 12
        text: qsTr("不会自动分享已有日记、妈妈或孕期健康记录。")
        size: 12.5
        color: Theme.palette.textMuted
    }
}
