pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

CloudPage {
    id: root

    required property CloudAIWritingScreenState screen

    shows: screen
    locked: !screen.erased && (screen.locked || !screen.offered)

    TandriPage {
        id: page
        anchors.fill: parent
        title: qsTr("润色日记")
        maxWidth: 760
        actions: TandriIconButton {
            enabled: !root.screen.working
            icon.name: "refresh"
            tooltip: qsTr("刷新润色状态")
            onClicked: root.screen.refresh()
        }

        Connections {
            target: root.screen
            function onRefused(): void { page.scrollTo(head) } // why stands under it
        }
        TandriIllustratedNote {
            id: head
            title: qsTr("留住这份心情")
            illustration: "assets/illustrations/tandri_daily_journal.png"
        }
        LiveText {
            Layout.fillWidth: true
            Layout.topMargin: 16
            visible: text
            text: root.screen.failure
            lineFactor: 1.5
            color: Theme.palette.alert
        }
        CloudAITaskView {
            visible: root.screen.hasTask
            screen: root.screen
        }
        TandriDivider {
            Layout.fillWidth: true
            Layout.topMargin: 16
            visible: root.screen.canAsk && root.screen.hasTask
        }
        CloudAIForm {
            visible: root.screen.canAsk
            screen: root.screen
        }
        TandriSpinner {
            Layout.alignment: Qt.AlignHCenter
            Layout.topMargin: 16
            opacity: root.screen.working || root.screen.underWay ? 1 : 0 // keeps its place
        }
        TandriGroup {
            Layout.topMargin: 16
            visible: root.screen.earlier.length > 0

            Repeater {
                model: root.screen.earlier

                FoldingRow {
                    id: before
                    required property var modelData

                    title: qsTr("更早的润色原文")
                    subtitle: modelData.provider
                    body: Item {
                        implicitHeight: text.height + 16

                        SelectableText {
                            id: text
                            x: 16
                            width: parent.width - 32
                            text: before.modelData.original
                        }
                    }
                }
            }
        }
    }
    Rectangle { // nobody is there: others must not read it meanwhile
        anchors.fill: parent
        visible: root.screen.paused
        color: Theme.palette.background

        TandriIcon {
            anchors.centerIn: parent
            name: "lock"
            size: 32
            color: Theme.palette.textMuted
        }
    }
}
