import QtQuick
import Tandri

// The place for the short messages of a page: its own, or those that outlive pages, which the top-most route
// shows. It is as high as what it shows.
Item {
    id: root

    readonly property SnackBars bars: ScreenView.snackBars
    readonly property Route route: ScreenView.route
    readonly property bool own: bars !== Navigator.snackBars // a tab's: they lie where the others do
    readonly property Item seen: own && Navigator.snackBars.shown ? others : bars.shown ? card : null

    width: parent.width
    height: visible && seen ? seen.height : 0 // a round button stands above either
    visible: !route || own || route.top && route.kind === Route.Page
    opacity: own && Navigator.snackBars.shown ? 0 : 1
    enabled: opacity > 0
    Behavior on height { NumberAnimation { duration: Theme.duration; easing.type: Easing.OutCubic } }

    Binding {
        target: root.own ? root.bars : null
        property: "covered"
        value: Navigator.snackBars.shown
    }
    Connections { // the newer one is seen
        target: root.own ? root.bars : null
        function onChanged() {
            if (root.visible && root.bars.shown && Navigator.snackBars.shown) Navigator.snackBars.clear()
        }
    }
    TandriSnackBar {
        id: card
        width: parent.width
        bars: root.bars
    }
    Loader { // only to know how much room they take
        id: others
        width: parent.width
        active: root.own
        visible: false
        sourceComponent: TandriSnackBar { bars: Navigator.snackBars }
    }
}
