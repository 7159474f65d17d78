pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// A menu as a sheet: closes with the index of the choice, or with none.
TandriSheet {
    id: root

    property string title
    property var options: []

    component Group: TandriSurface {
        default property alias actions: scope.data

        width: column.width - 20
        height: scope.height
        radius: 18
        border.width: 0

        TandriDialogActionScope {
            id: scope
            width: parent.width
            radius: 18
            stacked: true
        }
    }

    backgroundColor: Theme.palette.muted
    Accessible.name: title

    Column {
        id: column
        padding: 10
        spacing: 8
        Keys.onUpPressed: root.Window.activeFocusItem.nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)
        Keys.onDownPressed: root.Window.activeFocusItem.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)

        TandriText {
            width: parent.width - 20
            visible: text
            text: root.title
            size: 12.5
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignHCenter
            leftPadding: 12
            rightPadding: 12
            above: 4
            below: 4
        }
        Group {
            Repeater {
                model: root.options.length
                TandriTextButton {
                    required property int index
                    readonly property var option: root.options[index]
                    focus: index === 0
                    enabled: option.enabled ?? true
                    text: option.label
                    icon.name: option.icon ?? ""
                    onClicked: root.ScreenView.route.close(index)
                }
            }
        }
        Group {
            TandriFilledButton {
                text: qsTr("取消")
                onClicked: root.ScreenView.route.close()
            }
        }
    }
}
