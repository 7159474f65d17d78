import QtQuick
import QtQuick.Layouts
import Tandri

// All that the mother has recorded for herself during the pregnancy.
ColumnLayout {
    id: root

    required property PregnancyRecordsScreenState screen

    spacing: 16

    TandriFilledButton {
        expands: true
        icon.name: "add"
        text: qsTr("记一次妈妈照护")
        onClicked: root.screen.openMotherCare()
    }
    TandriGroup {
        visible: root.screen.care.count === 0
        padding: 24

        TandriText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("还没有孕期妈妈照护记录")
            color: Theme.palette.textMuted
        }
    }
    MotherCareGroup {
        visible: root.screen.care.count > 0
        records: root.screen.care
        onTap: root.screen.openMotherCare()
    }
}
