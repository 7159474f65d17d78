import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property MemberProfileDialogState screen

    title: qsTr("我的称呼")
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            onClicked: root.screen.close()
        },
        TandriFilledButton {
            text: qsTr("保存称呼")
            onClicked: root.screen.save()
        }
    ]

    UnsavedChangesGuard { dirty: root.screen.dirty }
    TandriTextField {
        focus: true
        label: qsTr("家人看到的称呼（选填）")
        text: root.screen.name
        maxLength: 60
        countsCodePoints: true
        onChanged: text => root.screen.name = text
    }
    TandriSelect {
        Layout.fillWidth: true
        Layout.topMargin: 16
        label: qsTr("与宝宝的关系")
        options: root.screen.relationships
        value: root.screen.relationship
        onChanged: value => root.screen.relationship = value
    }
}
