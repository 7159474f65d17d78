import QtQuick
import Tandri

TandriDialog {
    id: root

    required property CommunityNicknameDialogState screen

    title: qsTr("社区昵称")
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            onClicked: root.screen.close()
        },
        TandriFilledButton {
            text: qsTr("保存")
            onClicked: root.screen.close(root.screen.name)
        }
    ]

    UnsavedChangesGuard { dirty: root.screen.dirty }
    TandriTextField {
        focus: true
        hint: qsTr("例如：岚栖妈妈")
        text: root.screen.name
        maxLength: 40
        countsCodePoints: true
        onChanged: text => root.screen.name = text
    }
}
