import QtQuick
import QtQuick.Layouts
import Tandri

// Something to talk about.
TandriSurface {
    id: root

    required property var topic // { badge, title, prompt }

    signal talk()

    Layout.fillWidth: true
    implicitHeight: content.implicitHeight + 22
    color: Theme.palette.adaptSurface(Theme.palette.primarySoft)

    ColumnLayout {
        id: content
        x: 18
        y: 8
        width: parent.width - 36
        spacing: 4

        Item { // a RowLayout would not notice when the button's label comes to fit on one line
            Layout.fillWidth: true
            implicitHeight: talk.height

            TandriChip {
                id: badge
                anchors.verticalCenter: parent.verticalCenter
                text: root.topic.badge
                color: Theme.palette.card
                foreground: Theme.palette.primary
            }
            TandriTextButton {
                id: talk
                anchors.right: parent.right
                anchors.rightMargin: -12
                width: Math.min(implicitWidth, parent.width + 4 - badge.width)
                text: qsTr("聊聊这个话题")
                onClicked: root.talk()
            }
        }
        CommunityText {
            Layout.fillWidth: true
            text: root.topic.title
            textStyle: TextStyle.TitleMedium
        }
        CommunityText {
            Layout.fillWidth: true
            text: root.topic.prompt
            size: 13.5
            color: Theme.palette.textMuted
        }
    }
}
