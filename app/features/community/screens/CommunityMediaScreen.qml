pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CommunityMediaScreenState screen

    readonly property bool isVideo: screen.shown(screen.index).isVideo

    title: isVideo ? qsTr("视频") : qsTr("照片")
    backText: qsTr("关闭影像")
    maxWidth: width
    sidePadding: 0
    topPadding: 0
    bottomPadding: 12
    Keys.onPressed: event => {
        const step = { [Qt.Key_Left]: -1, [Qt.Key_Right]: 1 }[event.key]
        const used = (pages.currentItem as CommunityMediaPage)?.press(event.key) ?? false
        event.accepted = used || step !== undefined
        if (!used && step)
            pages.turn(step)
    }

    MediaPages {
        id: pages
        screen: root.screen
        interactive: !(currentItem as CommunityMediaPage)?.held

        delegate: CommunityMediaPage {
            required property int index

            width: pages.width
            height: pages.height
            medium: root.screen.shown(index)
            current: ListView.isCurrentItem
        }
    }
    RowLayout {
        Layout.alignment: Qt.AlignHCenter
        Layout.maximumWidth: 480
        Layout.topMargin: 8
        spacing: 4

        TandriIconButton {
            visible: root.screen.count > 1
            enabled: root.screen.index > 0
            icon.name: "chevron_left"
            tooltip: qsTr("上一项影像")
            onClicked: pages.turn(-1)
        }
        ColumnLayout {
            spacing: 0

            LiveText {
                Layout.fillWidth: true
                text: (root.screen.index + 1) + " / " + root.screen.count
                weight: 700
                horizontalAlignment: Text.AlignHCenter
            }
            TandriText {
                Layout.fillWidth: true
                visible: !root.isVideo
                text: qsTr("双指缩放查看细节")
                textStyle: TextStyle.BodySmall
                horizontalAlignment: Text.AlignHCenter
            }
        }
        TandriIconButton {
            visible: root.screen.count > 1
            enabled: root.screen.index < root.screen.count - 1
            icon.name: "chevron_right"
            tooltip: qsTr("下一项影像")
            onClicked: pages.turn(1)
        }
    }
}
