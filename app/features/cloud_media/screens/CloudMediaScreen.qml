pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CloudMediaScreenState screen

    readonly property int count: screen.media.all.length

    function turn(step: int) {
        if (screen.media.owned) return
        screen.index = Math.max(0, Math.min(count - 1, screen.index + step))
    }

    title: qsTr("成长影像")
    maxWidth: width
    sidePadding: 0
    topPadding: 0
    bottomPadding: 12
    Keys.onPressed: event => {
        const step = { [Qt.Key_Left]: -1, [Qt.Key_Right]: 1 }[event.key]
        const used = view.press(event.key)
        event.accepted = used || step !== undefined
        if (!used && step)
            turn(step)
    }

    TandriText {
        Layout.fillWidth: true
        Layout.fillHeight: true
        visible: root.screen.media.withheld
        text: qsTr("影像已不可访问，请返回日记。")
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
    CloudMediaView {
        id: view
        Layout.fillWidth: true
        Layout.fillHeight: true
        visible: !root.screen.media.withheld
        media: root.screen.media
        place: root.screen.index
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 8
        Layout.leftMargin: 20
        Layout.rightMargin: 20
        visible: view.visible && !root.screen.media.owned
        text: root.screen.note
        textStyle: TextStyle.BodySmall
        horizontalAlignment: Text.AlignHCenter
    }
    RowLayout {
        Layout.alignment: Qt.AlignHCenter
        visible: view.visible && !root.screen.media.owned
        spacing: 4

        TandriIconButton {
            enabled: root.screen.index > 0
            icon.name: "chevron_left"
            tooltip: qsTr("上一项")
            onClicked: root.turn(-1)
        }
        TandriText {
            text: (root.screen.index + 1) + " / " + root.count
            textStyle: TextStyle.BodySmall
        }
        TandriIconButton {
            enabled: root.screen.index < root.count - 1
            icon.name: "chevron_right"
            tooltip: qsTr("下一项")
            onClicked: root.turn(1)
        }
    }
}
