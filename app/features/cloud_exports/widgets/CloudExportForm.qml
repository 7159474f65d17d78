import QtQuick
import QtQuick.Layouts
import Tandri

// What a new export is to hold.
ColumnLayout {
    id: root

    required property CloudExportScreenState screen

    Layout.fillWidth: true
    spacing: 0

    CloudExportNotice { text: root.screen.paused ? qsTr("暂时停止新建导出") : "" }

    TandriFormSection {
        title: qsTr("导出范围")

        TandriSelect {
            width: parent.width
            enabled: !root.screen.working
            label: qsTr("宝宝")
            options: root.screen.babies
            value: root.screen.baby
            onChanged: baby => root.screen.baby = baby
        }
        TandriText {
            width: parent.width
            above: 8
            visible: text
            text: root.screen.loading ? qsTr("正在读取宝宝档案")
                : !root.screen.failed && root.screen.babies.length === 0 ? qsTr("暂无已确认的云端宝宝档案") : ""
            size: 12.5
            color: Theme.palette.textMuted
        }
        TandriTextButton {
            visible: root.screen.failed
            text: qsTr("重试宝宝档案")
            onClicked: root.screen.retry()
        }
        Item {
            width: parent.width
            height: dates.height + 24

            TandriOutlinedButton {
                id: dates
                y: 12
                width: parent.width
                enabled: !root.screen.working
                icon.name: "date_range"
                text: root.screen.range
                onClicked: root.screen.pickRange()
            }
        }
    }

    TandriSectionHeader { title: qsTr("包含内容") }
    TandriGroup {
        dividerIndent: 16

        SwitchRow {
            enabled: root.screen.hasMedia && !root.screen.working
            icon.name: "photo_library"
            title: qsTr("包含照片和视频")
            subtitle: root.screen.hasMedia ? qsTr("处理后的副本") : qsTr("此服务器尚未开启媒体存储")
            value: root.screen.media
            onChanged: on => root.screen.media = on
        }
        SwitchRow {
            enabled: !root.screen.working
            icon.name: "favorite"
            title: qsTr("包含我的妈妈日记")
            value: root.screen.mother
            onChanged: on => root.screen.mother = on
        }
        SwitchRow {
            enabled: !root.screen.working
            icon.name: "delete"
            title: qsTr("包含回收站记录")
            value: root.screen.trash
            onChanged: on => root.screen.trash = on
        }
    }
    TandriFootnote { text: root.screen.limits }
    TandriFilledButton {
        Layout.topMargin: 16
        expands: true
        enabled: !root.screen.working && !root.screen.paused && root.screen.baby
        icon.name: "inventory_2"
        text: qsTr("生成导出包")
        onClicked: root.screen.create()
    }
}
