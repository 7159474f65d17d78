pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What the mother noted last. A deleted row hands the keyboard on to its neighbour.
TandriGroup {
    id: root

    required property MotherCareScreenState screen

    TandriText {
        width: parent.width
        visible: root.screen.latest.count === 0
        above: 28
        below: 28
        horizontalAlignment: Text.AlignHCenter
        text: qsTr("还没有妈妈照护记录")
        size: 13
        color: Theme.palette.textMuted
    }
    Repeater {
        id: entries
        model: root.screen.latest
        onItemRemoved: (index, item) => {
            if (!(item as MotherCareEntry).removing.visualFocus) return
            const next = (entries.itemAt(index) ?? entries.itemAt(index - 1)) as MotherCareEntry
            const heir = next ? next.removing : root.nextItemInFocusChain(false)
            heir.forceActiveFocus(Qt.TabFocusReason)
        }

        MotherCareEntry {
            onRemove: id => root.screen.remove(id)
        }
    }
}
