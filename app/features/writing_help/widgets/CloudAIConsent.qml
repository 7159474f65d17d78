import QtQuick
import QtQuick.Layouts
import Tandri

// To whom the text would go, and the two ticks without which it does not.
Column {
    id: root

    required property CloudAIWritingScreenState screen
    readonly property var terms: screen.terms
    readonly property bool given: screen.mayBeSent && screen.hasRights

    Layout.fillWidth: true
    Layout.topMargin: 16
    spacing: 4

    TandriText {
        width: root.width
        text: root.terms.model ?? ""
        weight: 600
    }
    TandriText {
        width: root.width
        text: root.terms.region ?? ""
        size: 12.5
        color: Theme.palette.textMuted
    }
    TandriText {
        width: root.width
        text: root.terms.notice ?? ""
        size: 12.5
        lineFactor: 1.5
        color: Theme.palette.textMuted
    }
    TandriCheckboxListTile {
        width: root.width
        enabled: !root.screen.working
        contentPadding: 0
        title: qsTr("同意将上方原文发送给此服务商进行本次润色")
        value: root.screen.mayBeSent
        onChanged: on => root.screen.mayBeSent = on
    }
    TandriCheckboxListTile {
        width: root.width
        enabled: !root.screen.working
        contentPadding: 0
        title: qsTr("我有权提交这段内容，并已取得涉及宝宝的监护授权")
        value: root.screen.hasRights
        onChanged: on => root.screen.hasRights = on
    }
}
