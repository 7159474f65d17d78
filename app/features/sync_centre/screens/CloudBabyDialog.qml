import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property CloudBabyDialogState screen

    // Its button goes when it has cleared the date: the keyboard stays with the row.
    component DateRow: TandriRow {
        id: row

        property string date
        property string clearText

        signal clear()

        Layout.fillWidth: true
        subtitle: date || qsTr("未设置")
        trailing: Row {
            TandriIcon {
                visible: !row.date
                name: "calendar_today"
                size: 20
                color: Theme.palette.textMuted
            }
            TandriIconButton {
                visible: row.date
                icon.name: "close"
                tooltip: row.clearText
                onClicked: {
                    nextItemInFocusChain(false).forceActiveFocus(focusReason)
                    row.clear()
                }
            }
        }
        tappable: true
    }

    title: screen.isNew ? qsTr("新增云端宝宝") : qsTr("修改宝宝档案")
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            onClicked: root.screen.close()
        },
        TandriFilledButton {
            text: qsTr("保存档案")
            onClicked: root.screen.save()
        }
    ]

    UnsavedChangesGuard { dirty: root.screen.dirty }
    TandriTextField {
        focus: true
        label: qsTr("宝宝昵称")
        text: root.screen.name
        error: root.screen.nameError
        maxLength: 60
        countsCodePoints: true
        onChanged: text => root.screen.name = text
    }
    TandriSelect {
        Layout.fillWidth: true
        Layout.topMargin: 16
        label: qsTr("性别")
        options: [
            { value: "unknown", label: qsTr("暂不设置") },
            { value: "boy", label: qsTr("男孩") },
            { value: "girl", label: qsTr("女孩") }
        ]
        value: root.screen.gender
        onChanged: value => root.screen.gender = value
    }
    TandriGroup {
        Layout.topMargin: 16
        dividerIndent: 16

        DateRow {
            title: qsTr("生日（选填）")
            date: root.screen.birthDate
            clearText: qsTr("清除生日")
            onTap: root.screen.pickBirthDate()
            onClear: root.screen.birthDate = ""
        }
        DateRow {
            title: qsTr("预产期（选填）")
            date: root.screen.dueDate
            clearText: qsTr("清除预产期")
            onTap: root.screen.pickDueDate()
            onClear: root.screen.dueDate = ""
        }
    }
    LiveText {
        Layout.fillWidth: true
        Layout.topMargin: 12
        visible: text
        text: root.screen.failure
        color: Theme.palette.alert
    }
}
