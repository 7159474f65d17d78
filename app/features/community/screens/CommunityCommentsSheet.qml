pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriSheet {
    id: root

    required property CommunityCommentsSheetState screen

    readonly property real factor: Math.max(1, Math.min(1.7, Theme.textFactor))
    readonly property real wanted: (220 + 110 * Math.max(1, Math.min(4, screen.comments.count))) * factor
    readonly property bool high: height >= 100 + 300 * factor
    property bool low: true // then all of it scrolls as one
    property bool hasWritten: false // a comment that the list does not show yet

    scrolls: false
    Accessible.name: qsTr("评论")
    onHighChanged: {
        const writes = composer.field.activeFocus
        low = !high
        if (writes) composer.field.forceActiveFocus(Qt.OtherFocusReason) // it has moved
    }

    Connections {
        target: root.screen
        function onPublished() { root.hasWritten = true }
    }
    Connections {
        target: root.screen.comments
        function onCountChanged() {
            if (root.hasWritten)
                scroll.scrollTo(Infinity)
            root.hasWritten = false
        }
    }
    Item {
        implicitHeight: root.screen.open ? Math.min(root.wanted, 620) : 160
        focus: true // so that the keys scroll
        Keys.onPressed: event => scroll.obey(event)

        UnsavedChangesGuard {
            dirty: root.screen.text.trim() !== ""
            onlyWindow: true
        }
        ColumnLayout {
            anchors.fill: parent
            spacing: 0

            CommunitySignedOut {
                visible: !root.screen.open
                onClose: root.screen.close()
            }
            RowLayout {
                Layout.fillWidth: true
                Layout.margins: 16
                Layout.leftMargin: 20
                visible: root.screen.open && !root.low
                spacing: 12

                TandriIconTile {
                    Layout.alignment: Qt.AlignTop
                    icon: "chat_bubble"
                }
                ColumnLayout {
                    Layout.fillWidth: true
                    spacing: 2

                    TandriText {
                        Layout.fillWidth: true
                        text: qsTr("评论")
                        textStyle: TextStyle.TitleLarge
                        Accessible.role: Accessible.Heading
                    }
                    TandriText {
                        Layout.fillWidth: true
                        text: qsTr("友善回应，也请保护彼此的隐私。")
                        size: 12.5
                        color: Theme.palette.textMuted
                    }
                }
                TandriIconButton {
                    Layout.alignment: Qt.AlignTop
                    icon.name: "close"
                    tooltip: qsTr("关闭", "a sheet")
                    onClicked: root.screen.close()
                }
            }
            TandriScrollView {
                id: scroll
                Layout.fillWidth: true
                Layout.fillHeight: true
                visible: root.screen.open

                Column {
                    width: scroll.availableWidth
                    leftPadding: 16
                    rightPadding: 16
                    bottomPadding: 8
                    spacing: 10

                    CommunityCommentList {
                        width: parent.width - 32
                        screen: root.screen
                    }
                    Slot {
                        width: parent.width - 32
                        item: root.low ? composer : null
                        stretch: true
                    }
                }
            }
            Slot {
                Layout.fillWidth: true
                Layout.margins: 16
                Layout.topMargin: 0
                visible: root.screen.open && !root.low
                item: root.low ? null : composer
                stretch: true

                CommunityCommentField {
                    id: composer
                    screen: root.screen
                }
            }
        }
    }
}
