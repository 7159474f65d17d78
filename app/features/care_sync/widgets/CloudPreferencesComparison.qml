pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The two sets of settings side by side, and the choice between them.
Column {
    id: root

    required property CloudPreferencesScreenState screen

    Layout.fillWidth: true

    component Value: TandriSurface {
        property alias text: value.text

        width: parent.width
        implicitHeight: value.height + 16
        radius: 12

        TandriText {
            id: value
            x: 12
            y: 8
            width: parent.width - 24
            size: 13
            lineFactor: 1.5
        }
    }

    TandriFootnote {
        width: parent.width
        text: qsTr("两份设置都已保留，请核对后选择。选择会应用于这组档案与照护设置，原本机设置备份仍保留。")
    }
    TandriSectionHeader {
        width: parent.width
        title: root.screen.showsAll ? qsTr("全部设置") : qsTr("有差异的设置")
        trailing: TandriTextButton {
            text: root.screen.showsAll ? qsTr("只看差异") : qsTr("查看全部")
            onClicked: root.screen.showsAll = !root.screen.showsAll
        }
    }
    TandriGroup {
        width: parent.width
        dividerIndent: 16

        TandriRow {
            visible: root.screen.settings.count === 0
            title: qsTr("设置内容相同")
        }
        Repeater {
            model: root.screen.settings

            TandriRow {
                id: setting
                required property var row
                title: row.title
                footer: Column {
                    spacing: 6

                    Value {
                        color: Theme.palette.primarySoft
                        text: qsTr("本机") + " · " + setting.row.here
                    }
                    Value {
                        color: Theme.palette.secondarySoft
                        text: qsTr("云端") + " · " + setting.row.cloud
                    }
                }
            }
        }
    }
    TandriSectionHeader {
        width: parent.width
        title: qsTr("选择采用的设置")
        bottomPadding: 0
    }
    TandriFootnote {
        width: parent.width
        text: qsTr("将应用整组设置，包括当前未展开的项目。")
    }
    Item { // keeps its place: the buttons must not move under the mouse
        width: parent.width
        height: 30

        TandriProgress {
            y: 12
            width: parent.width
            visible: root.screen.working
            semanticLabel: qsTr("正在保存")
        }
    }
    TandriFilledButton {
        width: parent.width
        enabled: !root.screen.working
        text: qsTr("保留本机这份并同步")
        onClicked: root.screen.keepThis()
    }
    Item {
        width: parent.width
        height: 10
    }
    TandriOutlinedButton {
        width: parent.width
        enabled: !root.screen.working && root.screen.cloudUsable
        text: qsTr("使用云端这份")
        onClicked: root.screen.takeCloud()
    }
}
