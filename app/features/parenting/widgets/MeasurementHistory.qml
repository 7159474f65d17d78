pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The measurements behind the curve, in words.
Column {
    id: root

    required property ParentingGrowthScreenState screen

    visible: screen.history.count > 0

    TandriSectionHeader {
        width: parent.width
        title: qsTr("历史记录", "measurements")
        trailing: TandriText {
            text: AppText.fill(qsTr("{0} 条"), [root.screen.history.count])
            size: 12
            color: Theme.palette.textMuted
        }
    }
    TandriGroup {
        width: parent.width

        LazyColumn {
            width: parent.width
            model: root.screen.history
            delegate: LazyRow { // { id, title, details }
                leading: TandriIconTile { icon: "straighten" }
                title: row.title
                subtitle: row.details
                trailing: TandriIcon {
                    name: "edit"
                    size: 20
                    color: Theme.palette.textMuted
                }
                tappable: true
                onTap: root.screen.changeMeasurement(row.id)
            }
        }
    }
}
