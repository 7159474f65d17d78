pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// All entries of the local journal: those that can be copied have a box to tick, the others say why they stay.
Column {
    id: root

    required property CloudImportScreenState screen

    Layout.fillWidth: true

    TandriSectionHeader {
        width: parent.width
        title: qsTr("选择记录")
    }
    TandriGroup {
        width: parent.width
        dividerIndent: 0

        TandriRow {
            visible: root.screen.entries.count === 0
            leading: TandriIconTile { icon: "auto_stories" }
            title: qsTr("没有可预览的本机成长记录")
        }
        TandriCheckboxListTile {
            width: parent.width
            visible: root.screen.copyable > 0
            enabled: !root.screen.working
            title: qsTr("选择全部可复制记录")
            titleWeight: 600
            value: root.screen.selected === root.screen.copyable
            indeterminate: root.screen.selected > 0 && !value
            onChanged: on => root.screen.selectAll(on)
        }
        LazyColumn {
            id: list
            width: parent.width
            model: root.screen.entries
            Keys.onUpPressed: event => event.accepted = moveFocus(-1)
            Keys.onDownPressed: event => event.accepted = moveFocus(1)

            delegate: TandriCheckboxListTile {
                id: entry

                required property var row // { id, title, details, copyable, selected }

                width: list.width
                enabled: row.copyable && !root.screen.working
                title: row.title
                titleMaxLines: 2
                subtitle: row.details
                subtitleSize: 12.5
                explains: true
                value: row.selected
                onChanged: on => root.screen.select(row.id, on)

                TandriDivider {
                    width: parent.width
                    visible: entry.y > 0
                }
            }
        }
    }
}
