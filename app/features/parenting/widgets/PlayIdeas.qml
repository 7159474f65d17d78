pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// What parents and baby can do together at this age.
ColumnLayout {
    id: root

    required property ParentingTodayScreenState screen

    spacing: 0

    TandriSectionHeader {
        title: qsTr("今天可以一起玩")
        trailing: FittingText {
            text: root.screen.age
            size: 12
            color: Theme.palette.textMuted
        }
    }
    TandriGroup {
        Repeater {
            model: root.screen.playIdeas.length

            TandriRow {
                required property int index

                leading: TandriIconTile { icon: "toys" }
                title: root.screen.playIdeas[index] ?? ""
                tappable: true
                onTap: root.screen.recordPlay(title)
                trailing: TandriIcon {
                    name: "add"
                    size: 20
                    color: Theme.palette.textMuted
                }
            }
        }
        TandriRow {
            leading: TandriIconTile { icon: "menu_book" }
            title: qsTr("参考：美国儿科学会亲子活动")
            tappable: true
            onTap: root.screen.openPlaySource()
            trailing: TandriIcon {
                name: "open_in_new"
                size: 20
                color: Theme.palette.textMuted
            }
        }
    }
    TandriFootnote {
        text: qsTr("互动不是训练任务。趴玩只在清醒且成人看护时进行；疲倦或不愿意时就停下来。月龄仅供选择参考，早产或有特殊照护需要时请咨询医生。")
    }
}
