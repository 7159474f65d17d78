import QtQuick
import Tandri

Rectangle {
    implicitHeight: column.height + 48
    color: Theme.palette.background
    Window.onWindowChanged: Qt.callLater(() => { last.input["selectAll"](); last.openMenu(120, -200) })

    Column {
        id: column
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 20

        TandriTextField {
            width: parent.width
            label: qsTr("记录")
            hint: "例如 胃口不错、腰酸、睡了一小时、想吃清淡一点，一行放不下的提示会在这里截断"
            maxLength: 60
        }
        TandriTextField {
            width: parent.width
            label: qsTr("记录")
            text: "妈妈 👨‍👩‍👧 12 Kicks"
            focus: true
            maxLength: 12
            error: "请填写名称"
        }
        TandriTextField {
            width: parent.width
            icon: "search"
            hint: qsTr("记录")
            suffix: "mm"
        }
        TandriTextField {
            width: parent.width
            label: "BPD"
            text: "45.2"
            suffix: "mm"
            enabled: false
        }
        TandriTextField {
            width: parent.width
            label: qsTr("记录")
            hint: "例如 胃口不错、腰酸、睡了一小时、想吃清淡一点，两行的提示从左上角开始，放不下就换行"
            maxLines: 4
            minLines: 2
        }
        TandriTextField {
            width: parent.width
            text: "今天的胎动很有规律。\n下午散步半小时。\n晚饭后又数了一次。\n第四行\n第五行要滚动才能看到"
            maxLines: 4
            maxLength: 500
        }
        TandriTextField {
            width: parent.width
            compact: true
            label: qsTr("记录")
            hint: "紧凑的输入框"
        }
        TandriTextField {
            width: parent.width
            label: "密码"
            note: "至少 12 个字符，支持密码管理器"
            text: "secret words"
            masked: true
        }
        TandriTextFormField {
            width: parent.width
            label: qsTr("记录")
            text: "0"
            icon: "medication"
            error: "请输入大于 0 的数值"
        }
        TandriTextFormField {
            width: parent.width
            label: qsTr("记录")
            id: last
            text: "妈妈 👨‍👩‍👧 12 Kicks"
        }
    }
}
