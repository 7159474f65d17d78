pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property JournalMediaScreenState screen

    title: qsTr("成长影像")
    maxWidth: width
    sidePadding: 0
    topPadding: 0
    bottomPadding: 12
    Keys.onPressed: event => {
        const step = { [Qt.Key_Left]: -1, [Qt.Key_Right]: 1 }[event.key]
        const used = (pages.currentItem as JournalMediaPage)?.press(event.key) ?? false
        event.accepted = used || step !== undefined
        if (!used && step)
            pages.turn(step)
    }

    TandriSelect {
        Layout.alignment: Qt.AlignHCenter
        Layout.bottomMargin: 12
        visible: options.length > 0
        label: qsTr("照片版本")
        options: root.screen.versions
        value: root.screen.version
        onChanged: value => root.screen.choose(value)
    }
    MediaPages {
        id: pages
        screen: root.screen
        interactive: !(currentItem as JournalMediaPage)?.held

        delegate: JournalMediaPage {
            id: page

            required property int index

            width: pages.width
            height: pages.height
            media: root.screen.shown(index)
            current: ListView.isCurrentItem

            Connections {
                target: root.screen
                function onChanged() { page.media = root.screen.shown(page.index) }
            }
        }
    }
    RowLayout {
        Layout.alignment: Qt.AlignHCenter
        Layout.topMargin: 8
        spacing: 4

        TandriIconButton {
            visible: root.screen.count > 1
            enabled: root.screen.index > 0
            icon.name: "chevron_left"
            tooltip: qsTr("前一个")
            onClicked: pages.turn(-1)
        }
        TandriText {
            Layout.fillWidth: true
            text: root.screen.note
            textStyle: TextStyle.BodySmall
            horizontalAlignment: Text.AlignHCenter
        }
        TandriIconButton {
            visible: root.screen.count > 1
            enabled: root.screen.index < root.screen.count - 1
            icon.name: "chevron_right"
            tooltip: qsTr("后一个")
            onClicked: pages.turn(1)
        }
    }
}
