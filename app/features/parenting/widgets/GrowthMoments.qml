pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What the baby did for the first time, and other moments to remember.
Column {
    id: root

    required property ParentingGrowthScreenState screen

    TandriSectionHeader {
        width: parent.width
        title: qsTr("成长瞬间")
        trailing: SectionLink {
            label: qsTr("前往回忆")
            onTap: root.screen.openMemories()
        }
    }
    Flow {
        width: parent.width
        bottomPadding: 14
        spacing: 8

        Repeater {
            model: root.screen.firsts

            TandriActionChip {
                required property string modelData

                icon.name: "add"
                text: modelData
                onClicked: root.screen.addMoment(modelData)
            }
        }
    }
    ParentingEventGroup {
        width: parent.width
        screen: root.screen
        events: root.screen.moments
        emptyText: qsTr("还没有记录成长瞬间")
        toJournal: true
    }
}
