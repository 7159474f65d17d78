import QtQuick
import Tandri

Rectangle {
    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 20
        y: 24
        width: parent.width - 40
        spacing: 16

        TandriProgress { width: parent.width; value: 0.25 }
        TandriProgress { width: parent.width; value: 1 }
        TandriProgress { width: parent.width; value: 0.02; height: 8 }
        TandriProgress { width: parent.width; start: 0.3 }
        TandriProgress { width: parent.width; value: 0.6; height: 3; valueColor: Theme.palette.secondary }
        TandriLoading { width: parent.width }
        TandriLoading { width: parent.width; label: qsTr("保存") }
        TandriLoadError { width: parent.width; message: qsTr("保存失败，请稍后重试") }
        TandriLoadError { width: parent.width; message: qsTr("保存失败，请稍后重试"); enabled: false }
        SnackBarCard {
            width: Math.min(parent.width, 420)
            text: qsTr("保存失败，请稍后重试")
        }
        SnackBarCard {
            width: Math.min(parent.width, 420)
            text: qsTr("操作未完成，请稍后重试。")
            action: qsTr("重试")
        }
        SnackBarCard {
            width: Math.min(parent.width, 420)
            text: qsTr("操作未完成，请稍后重试。")
            pill: qsTr("取消")
        }
    }
}
