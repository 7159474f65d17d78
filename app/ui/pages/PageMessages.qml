import QtQuick
import Tandri

// The place for the short messages of a page: its own, or those that outlive pages, which the top-most route
// shows. It is as high as what it shows.
Item {
    id: root

    readonly property SnackBars bars: ScreenView.snackBars
    readonly property Route route: ScreenView.route

    width: parent.width
    height: visible && bars.shown ? card.height : 0
    visible: !route || bars !== Navigator.snackBars || route.top && route.kind === Route.Page
    Behavior on height { NumberAnimation { duration: Theme.duration; easing.type: Easing.OutCubic } }

    TandriSnackBar {
        id: card
        width: parent.width
        bars: root.bars
    }
}
