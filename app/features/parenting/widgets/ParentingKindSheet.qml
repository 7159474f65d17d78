pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriSheet {
    id: root

    required property ParentingKindSheetState screen

    Accessible.name: qsTr("新增记录")

    ColumnLayout {
        spacing: 0

        RowLayout {
            Layout.fillWidth: true
            Layout.margins: 16
            Layout.leftMargin: 20
            spacing: 8

            ColumnLayout {
                Layout.fillWidth: true
                spacing: 2

                TandriText {
                    Layout.fillWidth: true
                    text: qsTr("新增记录")
                    textStyle: TextStyle.TitleLarge
                    Accessible.role: Accessible.Heading
                }
                TandriText {
                    Layout.fillWidth: true
                    text: AppText.fill(qsTr("记录日期 · {0}"), [root.screen.date])
                    size: 12.5
                    color: Theme.palette.textMuted
                }
            }
            TandriIconButton {
                Layout.alignment: Qt.AlignTop
                icon.name: "close"
                tooltip: qsTr("关闭", "a sheet")
                onClicked: root.screen.close()
            }
        }
        TandriGroup {
            Layout.margins: 16
            Layout.topMargin: 0

            Repeater {
                model: root.screen.kinds

                TandriRow {
                    id: choice

                    required property var modelData // { value, label, icon }

                    leading: TandriIconTile { icon: choice.modelData.icon }
                    title: modelData.label
                    tappable: true
                    onTap: root.screen.close(modelData.value)
                }
            }
        }
    }
}
