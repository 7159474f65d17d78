import QtQuick
import QtQuick.Layouts
import Tandri

// Names those with whom the author shares an entry.
Column {
    id: root

    property var audience: ({}) // from journalAudience
    property bool forDraft: false

    Layout.fillWidth: true
    visible: audience.family !== undefined
    spacing: 4

    JournalAudienceNames {
        id: known
        audience: root.audience
    }

    TandriText {
        width: parent.width
        text: root.forDraft ? qsTr("草稿中选择的家人") : qsTr("本机选择的家人")
        size: 12
        color: Theme.palette.textMuted
    }
    TandriText {
        width: parent.width
        text: known.names
        size: 13
    }
    TandriText {
        width: parent.width
        visible: root.audience.readers?.length === 0
        text: qsTr("包括以后加入的家庭成员。")
        size: 12
        color: Theme.palette.textMuted
    }
    TandriText {
        width: parent.width
        visible: known.reading || known.unavailable
        text: known.reading ? qsTr("正在读取家人称呼") : qsTr("家庭信息暂不可用，原选择没有改变。")
        size: 12
        color: Theme.palette.textMuted
    }
    TandriTextButton {
        width: Math.min(implicitWidth, parent.width)
        visible: known.unavailable
        icon.name: "refresh"
        text: qsTr("重新读取家人")
        onClicked: known.readAgain()
    }
}
