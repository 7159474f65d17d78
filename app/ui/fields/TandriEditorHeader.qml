import QtQuick
import Tandri

// The card at the head of an editor, in the colours of what is edited.
TandriSurface {
    id: root

    property alias icon: symbol.name
    property alias title: title.text
    property alias subtitle: subtitle.text
    property color tint: Theme.palette.primarySoft
    property color foreground: Theme.palette.primary

    readonly property color paper: Theme.palette.adaptSurface(tint)
    readonly property color ink: Theme.palette.adaptForeground(foreground)

    implicitWidth: 360
    implicitHeight: 32 + Math.max(52, texts.height)
    radius: 24
    raised: Theme.palette.isNight
    color: Theme.palette.isNight ? Theme.palette.card : paper
    border.color: Theme.palette.isNight ? Theme.palette.border : Qt.alpha(ink, 42 / 255)

    Rectangle {
        id: box
        x: 16
        anchors.verticalCenter: parent.verticalCenter
        width: 52
        height: 52
        radius: 16
        color: Theme.palette.isNight ? root.paper : Theme.palette.glass

        TandriIcon {
            id: symbol
            anchors.centerIn: parent
            size: 26
            color: root.ink
        }
    }
    Column {
        id: texts
        x: 82
        anchors.verticalCenter: parent.verticalCenter
        width: root.width - x - 16
        spacing: 2

        TandriText {
            id: title
            width: parent.width
            textStyle: TextStyle.TitleLarge
            Accessible.role: Accessible.Heading
        }
        TandriText {
            id: subtitle
            width: parent.width
            visible: text
            size: 12.5
            color: Theme.palette.textMuted
        }
    }
}
