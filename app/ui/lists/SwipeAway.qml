import QtQuick
import Tandri

// A row that goes when it is swiped towards its start. Whoever gets `swiped` removes it; if it cannot be
// removed, it comes back.
Item {
    id: root

    default property Item content
    property real radius: 0
    property int joined: 0 // the sides without rounded corners, see CrispRectangle

    property real moved: 0 // 0 to -width
    property bool byFinger // a mouse may only have slipped: it does not flick, and its swipe is asked about

    signal swiped()

    implicitWidth: front.implicitWidth
    implicitHeight: front.implicitHeight
    clip: moved < 0

    DragHandler { // it also hears what is pulled on a dialog above
        enabled: root.ScreenView.route?.top ?? true
        target: null
        yAxis.enabled: false
        grabPermissions: PointerHandler.CanTakeOverFromAnything // the page must not take it back
        onTranslationChanged: if (active) root.moved = Math.max(-root.width, Math.min(0, translation.x))
        onActiveChanged: {
            if (active) {
                root.byFinger = centroid.pressedButtons === Qt.NoButton
                leaving.stop()
                returning.stop()
            } else if (root.moved < -0.4 * root.width || root.byFinger && root.moved < -32 && centroid.velocity.x < -600) {
                leaving.start()
            } else {
                returning.start()
            }
        }
    }
    SequentialAnimation {
        id: leaving
        NumberAnimation { target: root; property: "moved"; to: -root.width; duration: Theme.duration; easing.type: Easing.OutCubic }
        ScriptAction { script: root.swiped() }
        PauseAnimation { duration: 200 }
        ScriptAction { script: returning.start() }
    }
    NumberAnimation { id: returning; target: root; property: "moved"; to: 0; duration: Theme.duration; easing.type: Easing.OutCubic }

    CrispRectangle {
        anchors.right: parent.right
        width: -root.moved
        height: parent.height
        visible: width > 0
        clip: true
        radius: root.radius
        joined: root.joined | Qt.LeftEdge
        color: Theme.palette.alertSoft

        BabyAssetIcon {
            anchors.right: parent.right
            anchors.rightMargin: 20
            anchors.verticalCenter: parent.verticalCenter
            asset: "assets/icons/baby/delete_soft.png"
            semanticLabel: qsTr("删除")
        }
    }
    Slot {
        id: front
        x: root.moved
        width: root.width
        height: implicitHeight
        item: root.content
        stretch: true
    }
}
