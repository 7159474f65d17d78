pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriDialog {
    id: root

    required property OpenFileDialogState screen

    title: screen.title
    actions: [
        TandriTextButton {
            text: qsTr("取消")
            onClicked: root.screen.close()
        },
        TandriFilledButton {
            text: root.screen.several && root.screen.count ? AppText.fill(qsTr("选择 {0} 个"), [root.screen.count]) : qsTr("选择")
            enabled: root.screen.count > 0
            onClicked: root.screen.choose()
        }
    ]

    FolderView {
        browser: root.screen.browser
        listHeight: Math.max(276, Math.min(440, root.height - 320))

        TandriScrollView {
            id: scroll

            readonly property string folder: root.screen.browser.folder

            Layout.fillWidth: true
            Layout.fillHeight: true
            onFolderChanged: { // each begins at its top
                rest()
                const list = contentItem as Flickable
                list.contentY = 0
            }

            Column {
                width: scroll.availableWidth

                Repeater {
                    model: root.screen.browser.folders

                    TandriMenuAction {
                        required property var modelData

                        width: parent.width
                        text: modelData.label
                        icon.name: modelData.icon
                        onClicked: root.screen.browser.open(modelData.value)
                    }
                }
                LazyColumn {
                    width: parent.width
                    model: root.screen.rows
                    delegate: TandriCheckboxListTile {
                        id: tile

                        required property var row

                        title: row.name
                        subtitle: row.detail
                        subtitleSize: 12
                        value: row.chosen
                        controlAtEnd: true
                        controlCentred: true
                        leading: Photo {
                            id: preview
                            implicitWidth: 44
                            implicitHeight: 44
                            file: tile.row.isPicture ? tile.row.path : ""
                            radius: 8

                            TandriIcon {
                                anchors.centerIn: parent
                                visible: preview.status !== Photo.Ready
                                name: tile.row.isPicture ? "image" : "description"
                            }
                        }
                        onChanged: root.screen.tap(row.path)
                        onDoubleClicked: { // takes the file, as in every such dialog
                            if (!row.chosen) root.screen.tap(row.path)
                            root.screen.choose()
                        }
                    }
                }
                TandriText {
                    width: parent.width
                    padding: 16
                    visible: !root.screen.rows.count
                    text: qsTr("这里没有可以选择的文件")
                    color: Theme.palette.textMuted
                }
            }
        }
    }
}
