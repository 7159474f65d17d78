pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What the mother has recorded for herself on the day.
Column {
    id: root

    required property ParentingRecordsScreenState screen

    visible: screen.kind < 0 && screen.care.count > 0

    TandriSectionHeader {
        width: parent.width
        title: qsTr("当天妈妈照护")
        trailing: TandriText {
            text: AppText.fill(qsTr("{0} 条"), [root.screen.care.count])
            size: 12
            color: Theme.palette.textMuted
        }
    }
    MotherCareGroup {
        width: parent.width
        records: root.screen.care
        onTap: root.screen.openMotherCare()
    }
}
