import QtQuick
import QtQuick.Layouts
import Tandri

// The card of every question and small form, centred in the window: a title, a text or other content, and a
// bar of buttons. Enter in a field presses the filled button.
FocusScope {
    id: root

    property string title
    property string text
    default property alias content: contentColumn.data
    property alias actions: bar.data
    property real padding: -1 // around the title and beside the content; -1: the card's own

    readonly property bool plain: contentColumn.children.length === 0
    readonly property real edge: plain ? 24 : 16
    readonly property var mainAction: bar.buttons.find(button => button.variant === ButtonVariant.Primary) ?? null
    property int openedBy: Qt.OtherFocusReason // who came by keyboard sees which button Enter presses

    implicitWidth: (plain ? 304 : 440) + 2 * edge
    implicitHeight: texts.implicitHeight + bar.height + 40

    Accessible.role: Accessible.Dialog
    Accessible.name: title

    // The card itself has no use for the focus.
    onActiveFocusChanged: {
        const first = mainAction ?? bar.buttons[0] ?? nextItemInFocusChain()
        if (first && [root, scroll].includes(Window.activeFocusItem))
            first.forceActiveFocus(openedBy)
    }
    Component.onCompleted: openedBy = Window.activeFocusItem?.focusReason ?? Qt.OtherFocusReason
    Keys.onPressed: event => {
        event.accepted = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
        if (event.accepted && !event.isAutoRepeat && mainAction?.enabled)
            mainAction.clicked()
    }
    Keys.forwardTo: [scroll]

    TandriSurface {
        id: card

        readonly property bool barStays: root.height === 0 || root.height - 40 >= bar.height + 90

        anchors.centerIn: parent
        width: Math.min(root.plain ? 304 : 440, root.width - 2 * root.edge)
        height: Math.min(texts.implicitHeight + bar.height, root.height - 40)
        radius: 24
        raised: true
        shadow.blur: 36
        shadow.drop: 12
        shadow.color: Qt.alpha("black", (Theme.palette.isNight ? 110 : 20) / 255)

        MouseArea { // only a click beside the card closes the dialog
            anchors.fill: parent
            hoverEnabled: true
        }
        TandriScrollView {
            id: scroll
            focus: true
            corner: card.radius
            width: parent.width
            height: parent.height - (card.barStays ? bar.height : 0)
            contentHeight: texts.implicitHeight + (card.barStays ? 0 : bar.height)

            ColumnLayout {
                id: texts

                readonly property real side: root.padding >= 0 ? root.padding : root.plain ? 22 : 18

                width: card.width
                spacing: 0

                Item {
                    Layout.topMargin: 24
                    visible: !root.title
                }
                TandriText {
                    Layout.fillWidth: true
                    Layout.margins: root.padding >= 0 ? root.padding : 22
                    Layout.topMargin: root.padding >= 0 ? root.padding : 24
                    Layout.bottomMargin: root.padding >= 0 ? root.padding : root.text || !root.plain ? 10 : 22
                    visible: text
                    text: root.title
                    textStyle: TextStyle.TitleMedium
                    size: 17
                    lineFactor: 1.4
                    font.letterSpacing: -0.2
                    horizontalAlignment: Text.AlignHCenter
                    Accessible.role: Accessible.Heading
                }
                TandriText {
                    Layout.fillWidth: true
                    Layout.leftMargin: texts.side
                    Layout.rightMargin: texts.side
                    Layout.bottomMargin: bar.buttons.length ? 22 : 24
                    visible: text
                    text: root.text
                    size: root.plain ? 13.5 : 14
                    lineFactor: 1.55
                    color: Theme.palette.textMuted
                    horizontalAlignment: root.plain ? Text.AlignHCenter : Text.AlignLeft
                }
                ColumnLayout {
                    id: contentColumn
                    Layout.fillWidth: true
                    Layout.leftMargin: texts.side
                    Layout.rightMargin: texts.side
                    Layout.bottomMargin: bar.buttons.length ? 22 : 24
                    visible: !root.plain
                    spacing: 0
                }
            }
        }
        TandriDialogActionScope {
            id: bar
            parent: card.barStays ? card : (scroll.contentItem as Flickable).contentItem
            y: card.barStays ? scroll.height : texts.implicitHeight
            width: card.width
            radius: card.radius
            joined: Qt.TopEdge

            TandriDivider {
                width: parent.width
                visible: bar.buttons.length > 0
            }
        }
    }
}
