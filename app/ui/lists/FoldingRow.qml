import QtQuick
import Tandri

// A row of a group that unfolds what belongs to it. The body is made when it opens.
Item {
    id: root

    property alias title: head.title
    property alias subtitle: head.subtitle
    property alias leading: head.leading
    property Component body
    property bool open: false

    readonly property TandriGroup group: parent?.parent as TandriGroup

    width: parent?.width ?? implicitWidth
    implicitWidth: head.implicitWidth
    implicitHeight: head.height + place.height
    onOpenChanged: Announcer.say(news)

    TandriRow {
        id: head
        radius: root.group?.innerRadius ?? 0
        joined: !root.group ? 0 : (root.Positioner.isFirstItem ? 0 : Qt.TopEdge)
            | (root.Positioner.isLastItem && !root.open ? 0 : Qt.BottomEdge)
        trailing: TandriIcon {
            name: "expand_more"
            size: 22
            rotation: root.open ? 180 : 0
            color: Theme.palette.textMuted
            Behavior on rotation { NumberAnimation { duration: Theme.duration } }
        }
        tappable: true
        unfolded: root.open
        onTap: root.open = !root.open

        Item {
            id: news
            Accessible.role: Accessible.Notification
            Accessible.name: root.open ? qsTr("已展开") : qsTr("已收起")
        }
    }
    Item {
        id: place

        // Not `visible`: a window in the back shows nothing, and what goes on in the body must outlast that.
        readonly property bool needed: root.open || height > 0

        y: head.height
        width: parent.width
        height: root.open && content.count ? content.itemAt(0).height : 0
        visible: needed
        clip: true
        Behavior on height { NumberAnimation { duration: Theme.duration; easing.type: Easing.OutCubic } }

        Repeater { // a Loader cannot make what knows its surroundings
            id: content
            model: place.needed ? 1 : 0
            delegate: root.body
            onItemAdded: (index, item) => item.width = Qt.binding(() => place.width)
        }
    }
}
