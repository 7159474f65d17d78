import QtQuick
import QtQuick.Layouts
import Tandri

// Where somebody types what they look for in a list of a journal.
RowLayout {
    id: root

    property alias text: field.text

    signal changed(string text)

    spacing: 4

    TandriTextField {
        id: field
        icon: "search"
        searches: true
        hint: qsTr("搜索日记或里程碑")
        onChanged: text => root.changed(text)
        onSubmitted: focus = false
    }
    TandriIconButton {
        icon.name: "close"
        enabled: root.text !== ""
        foreground: Theme.palette.textMuted
        tooltip: qsTr("清除搜索")
        onClicked: {
            root.changed("")
            field.forceActiveFocus(Qt.OtherFocusReason)
            field.takeText()
        }
    }
}
