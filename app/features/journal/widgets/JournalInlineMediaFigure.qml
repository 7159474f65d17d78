import QtQuick
import QtQuick.Layouts
import Tandri

// A photo or video in a text that is being written, with its caption.
CrispRectangle {
    id: root

    required property journalAttachment media
    property string caption
    property bool canMoveUp: false
    property bool canMoveDown: false
    property bool canEditPhoto: false
    property bool tappable: false

    signal clicked()
    signal captionEdited(string text)
    signal moveUp()
    signal moveDown()
    signal editPhoto()
    signal remove()

    Layout.fillWidth: true
    implicitWidth: 300
    implicitHeight: column.implicitHeight
    radius: 18
    color: Theme.palette.card
    border.color: Theme.palette.border

    component Tool: TandriInputIconButton {
        implicitWidth: 36
        implicitHeight: 36
        opacity: enabled ? 1 : 0.4
        focusPolicy: Qt.TabFocus // after a click, the next blank would move the photo again
        onClicked: {
            if (Window.activeFocusItem instanceof TextEdit)
                forceActiveFocus(Qt.MouseFocusReason) // a screen reader leaves it in the text, which would not follow then
        }
    }

    ColumnLayout {
        id: column
        width: parent.width
        spacing: 0

        JournalInlineMediaView {
            Layout.margins: 1
            Layout.bottomMargin: 0
            media: root.media
            radius: 17
            joined: Qt.BottomEdge
            tappable: root.tappable
            onClicked: root.clicked()

            CrispRectangle {
                anchors.right: parent.right
                anchors.top: parent.top
                anchors.margins: 8
                width: tools.width + 8
                height: tools.height
                radius: height / 2
                color: Theme.palette.card
                border.color: Theme.palette.border

                MouseArea { // a click on an arrow that has nowhere to go is not one on the photo
                    anchors.fill: parent
                }
                Row {
                    id: tools
                    x: 4

                    Tool {
                        icon.name: "arrow_upward"
                        tooltip: qsTr("前移附件")
                        enabled: root.canMoveUp
                        onClicked: root.moveUp()
                    }
                    Tool {
                        icon.name: "arrow_downward"
                        tooltip: qsTr("后移附件")
                        enabled: root.canMoveDown
                        onClicked: root.moveDown()
                    }
                    Tool {
                        visible: root.canEditPhoto
                        icon.name: "edit"
                        tooltip: qsTr("编辑照片")
                        onClicked: root.editPhoto()
                    }
                    Tool {
                        icon.name: "close"
                        tooltip: qsTr("移除附件")
                        onClicked: root.remove()
                    }
                }
            }
        }
        TandriTextField {
            Layout.leftMargin: 14
            Layout.rightMargin: 14
            compact: true
            quiet: true
            size: 13
            text: root.caption
            hint: qsTr("添加图片说明（可选）")
            enterKey: Qt.EnterKeyNext // the story goes on below
            onChanged: text => root.captionEdited(text)
        }
    }
}
