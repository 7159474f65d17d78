import QtQuick
import Tandri

// One row of a menu or a list of choices: a symbol, the text and a second line.
TapArea {
    id: root

    property string subtitle
    property bool indented: icon.name !== "" // keeps the symbol's place, so that the texts of a list stand in line
    property bool selected: false
    property bool marksSelected: false // with a check mark at the end

    readonly property real before: leftPadding + (indented ? 32 : 0)
    readonly property real after: rightPadding + (marksSelected ? 32 : 0)

    implicitWidth: before + Math.max(Theme.textWidth(text, title.font), Theme.textWidth(subtitle, detail.font)) + after
    implicitHeight: Math.max(48, texts.height + topPadding + bottomPadding)
    horizontalPadding: 16
    verticalPadding: 12
    radius: 12
    color: selected ? Theme.palette.primarySoft : Qt.alpha(Theme.palette.primarySoft, 0)
    hoverColor: Theme.palette.primarySoft
    pressColor: Theme.palette.primarySoft
    ringInset: 0
    opacity: enabled ? 1 : 0.5

    Accessible.description: subtitle
    Accessible.selectable: marksSelected
    Accessible.selected: selected

    TandriIcon {
        x: root.leftPadding
        anchors.verticalCenter: parent.verticalCenter
        visible: name
        name: root.icon.name
        size: 20
        color: Theme.palette.primary
    }
    Column {
        id: texts
        x: root.before
        width: root.width - x - root.after
        anchors.verticalCenter: parent.verticalCenter
        spacing: 6

        TandriText {
            id: title
            width: parent.width
            text: root.text
            color: Theme.palette.primary
            Accessible.ignored: true
        }
        TandriText {
            id: detail
            width: parent.width
            visible: text
            text: root.subtitle
            color: Theme.palette.textMuted
            Accessible.ignored: true
        }
    }
    TandriIcon {
        anchors.right: parent.right
        anchors.rightMargin: root.rightPadding
        anchors.verticalCenter: parent.verticalCenter
        visible: root.marksSelected && root.selected
        name: "check"
        size: 20
        color: Theme.palette.primary
    }
}
