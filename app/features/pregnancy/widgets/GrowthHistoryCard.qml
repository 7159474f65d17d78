pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// All exams, and their export.
Item {
    id: root

    required property GrowthScreenState screen

    readonly property bool filled: screen.history.count > 0

    implicitHeight: filled ? group.implicitHeight : nothing.implicitHeight

    GrowthEmptyNote {
        id: nothing
        width: parent.width
        visible: !root.filled
        text: qsTr("还没有生长记录")
    }
    TandriGroup {
        id: group
        width: parent.width
        visible: root.filled
        divided: false

        LazyColumn {
            width: parent.width
            model: root.screen.history
            delegate: GrowthHistoryRow {
                onRemove: root.screen.remove(row.id)
            }
        }
        ExportRow {
            records: RecordExport.Exams
            leading: TandriIconTile { icon: "ios_share" }
            title: qsTr("导出生长记录")
        }
    }
}
