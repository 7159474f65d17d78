pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Asks who may read an entry: its author, a family, or some of its members.
ColumnLayout {
    id: root

    required property JournalAudienceForm form

    readonly property bool shared: form.mode !== JournalAudienceForm.Private
    readonly property bool picks: form.mode === JournalAudienceForm.Selected && form.family !== ""
    readonly property bool canShare: form.families.count > 0

    Layout.fillWidth: true
    spacing: 0

    component Mode: TandriRadioListTile {
        width: parent.width
        groupValue: root.form.mode
        onChanged: mode => root.form.mode = mode
    }

    TandriSectionHeader { title: qsTr("谁可以看") }
    TandriGroup {
        Mode {
            enabled: root.form.allowPrivate
            value: JournalAudienceForm.Private
            title: qsTr("仅自己")
            subtitle: qsTr("留给自己的一份回忆")
        }
        Mode {
            enabled: root.canShare
            value: JournalAudienceForm.Family
            title: qsTr("全家可见")
            subtitle: qsTr("当前及以后加入的家庭成员可见")
        }
        Mode {
            enabled: root.canShare
            value: JournalAudienceForm.Selected
            title: qsTr("指定成员")
            subtitle: qsTr("只分享给你勾选的家人")
        }
    }
    FamilyLoading {
        load: root.form.readingFamilies
        label: qsTr("正在读取家庭")
        onRetry: root.form.readAgain()
    }
    TandriFootnote {
        visible: root.form.readingFamilies.done && !root.canShare
        text: qsTr("加入可发布日记的家庭后，可以在这里选择家人。")
    }
    TandriFootnote {
        visible: !root.form.allowPrivate
        text: qsTr("为家人的宝宝新建日记时，请选择全家或指定成员；发布后作者可撤回分享。")
    }
    TandriSectionHeader {
        visible: families.visible
        title: qsTr("选择家庭")
    }
    TandriGroup {
        id: families
        visible: root.shared && root.form.families.count > 1

        Repeater {
            model: root.form.families

            TandriRadioListTile {
                required property var row

                width: parent?.width ?? 0
                value: row.value
                groupValue: root.form.family
                title: row.label
                onChanged: id => root.form.family = id
            }
        }
    }
    TandriFootnote {
        visible: root.shared && !families.visible && text
        text: root.form.familyName
    }
    TandriFootnote {
        visible: root.shared && !root.form.family && !root.form.readingFamilies.running
        text: qsTr("原家庭暂不可用，请重新选择范围。")
    }
    FamilyLoading {
        load: root.form.readingMembers
        label: qsTr("正在读取家庭成员")
        onRetry: root.form.readAgain()
    }
    ColumnLayout {
        visible: root.picks && root.form.readingMembers.done
        spacing: 0

        TandriSectionHeader {
            title: qsTr("选择家人")
            trailing: TandriText {
                text: AppText.fill(qsTr("已选 {0} 人"), [root.form.chosen])
                size: 13
                color: Theme.palette.textMuted
            }
        }
        TandriGroup {
            visible: root.form.people.count > 0

            Repeater {
                model: root.form.people

                TandriCheckboxListTile {
                    required property var row

                    width: parent?.width ?? 0
                    controlAtEnd: true
                    value: row.chosen
                    title: row.title
                    subtitle: row.details
                    onChanged: root.form.toggle(row.id)
                }
            }
        }
        TandriFootnote {
            visible: root.form.people.count === 0
            text: qsTr("家庭里暂时没有其他成员，可先选择仅自己。")
        }
        TandriFootnote { text: qsTr("只有选中的家人可以查看；之后加入的成员不会自动获得权限。") }
    }
    TandriFootnote { text: qsTr("照片和视频跟随这篇日记的可见范围。妈妈日记始终仅自己可见。") }
}
