pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// What a guide asks to do, where it leads, and when to call for help.
ColumnLayout {
    id: root

    required property StageGuideScreenState screen

    readonly property var guide: screen.guide

    spacing: 0

    TandriSectionHeader {
        visible: checklist.items.length > 0
        topPadding: 4
        title: qsTr("当期必办清单（仅保存在本机）")
    }
    TandriGroup {
        id: checklist
        Layout.bottomMargin: 16
        visible: items.length > 0
        dividerIndent: 16

        readonly property var items: root.screen.checklist

        Repeater {
            model: checklist.items.length

            TandriCheckboxListTile {
                required property int index
                readonly property var item: checklist.items[index] ?? { label: "", ticked: false }

                width: parent?.width ?? 0
                title: item.label
                value: item.ticked
                struck: item.ticked
                onChanged: root.screen.tick(index)
            }
        }
    }
    TandriFilledButton {
        Layout.fillWidth: true
        Layout.bottomMargin: 16
        visible: text
        expands: true
        text: root.guide.action ?? ""
        icon.name: root.guide.actionIcon ?? ""
        onClicked: root.screen.act()
    }
    TandriGroup {
        TandriRow {
            leading: TandriIconTile { icon: "forum" }
            title: root.guide.community ?? ""
            subtitle: root.guide.circle ?? ""
            tappable: true
            onTap: root.screen.openCommunity()
        }
    }
    TandriGroup {
        id: danger
        Layout.topMargin: 16
        Layout.bottomMargin: 12
        visible: signs.length > 0
        tint: Theme.palette.alertSoft
        padding: 16
        divided: false

        readonly property var signs: root.guide.redFlags ?? []

        TandriText {
            width: parent.width
            below: 8
            text: qsTr("出现以下情况请及时就医")
            size: 15
            weight: 800
            color: Theme.palette.alert
            Accessible.role: Accessible.Heading
        }
        BulletList {
            width: parent.width
            texts: danger.signs
            weight: 500
        }
    }
    HospitalContactGroup { visible: danger.signs.length > 0 }
}
