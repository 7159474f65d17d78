pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Beginnings for a text that is still empty, with the marks of a journal's text.
Column {
    id: root

    Layout.fillWidth: true

    readonly property var templates: [
        {
            label: qsTr("记一个第一次"),
            icon: "auto_awesome",
            milestone: qsTr("第一次"),
            body: "# " + qsTr("今天解锁的新本领") + "\n\n" + qsTr("看到这一幕的时候，我们都愣了一下——")
                + "\n\n> " + qsTr("按自己的节奏岚栖来，每一步都算数。")
        },
        {
            label: qsTr("今天可爱的小瞬间"),
            icon: "mood",
            milestone: "",
            body: "## " + qsTr("今日份的小可爱") + "\n\n" + qsTr("今天最让人忍不住笑出来的画面是：") + "\n"
        },
        {
            label: qsTr("成长与体检小记"),
            icon: "straighten",
            milestone: "",
            body: "## " + qsTr("成长小档案") + "\n\n- " + point(qsTr("最近状态")) + "\n- " + point(qsTr("吃睡小变化"))
                + "\n- [ ] " + qsTr("下次想留意的小事") + "\n"
        },
        {
            label: qsTr("写给未来的信"),
            icon: "mail",
            milestone: "",
            body: "# " + qsTr("写给未来的你") + "\n\n" + qsTr("亲爱的小家伙，今天窗外的阳光很柔和：") + "\n"
        }
    ]

    signal chosen(string body, string milestone)

    function point(name: string): string { return AppText.fill(qsTr("{0}：{1}"), ["**" + name + "**", ""]) }

    spacing: 8

    TandriText {
        width: parent.width
        text: qsTr("不知道从哪写起？点选一枚灵感开始：")
        size: 12.5
        color: Theme.palette.textMuted
    }
    Flow {
        width: parent.width
        spacing: 8

        Repeater {
            model: root.templates.length // the chips stay when only their texts change

            TandriActionChip {
                required property int index
                readonly property var template: root.templates[index]

                width: Math.min(implicitWidth, root.width)
                text: template.label
                icon.name: template.icon
                onClicked: root.chosen(template.body, template.milestone)
            }
        }
    }
}
