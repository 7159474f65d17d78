pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// What the baby is given regularly, and the way to note that it was.
ColumnLayout {
    id: root

    required property ParentingTodayScreenState screen

    spacing: 0

    TandriSectionHeader {
        topPadding: 14
        bottomPadding: 0
        title: qsTr("补充与用药计划")
        trailing: TandriIconButton {
            icon.name: "add"
            tooltip: qsTr("新增补充与用药计划")
            onClicked: root.screen.openPlan()
        }
    }
    ParentingEmpty {
        visible: root.screen.plans.count === 0
        text: qsTr("暂未设置计划")
    }
    TandriGroup {
        visible: root.screen.plans.count > 0

        Repeater {
            model: root.screen.plans

            TandriRow {
                id: plan

                required property var row // { id, title, details }

                leading: TandriIconTile { icon: "pill" }
                title: row.title
                subtitle: row.details
                tappable: true
                onTap: root.screen.openPlan(row.id)
                trailing: TandriIconButton {
                    icon.name: "edit_note"
                    tooltip: qsTr("记录实际服用")
                    onClicked: root.screen.recordIntake(plan.row.id)
                }
            }
        }
    }
    TandriFootnote {
        text: qsTr("只按已确认的方案记录，不默认需要补充，也不自动判断剂量。")
    }
}
