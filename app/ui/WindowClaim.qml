import QtQuick
import Tandri

// Claims a place of the window for its page, while nothing lies above that page.
Item {
    id: root

    required property WindowSlot slot

    readonly property bool wanted: visible && (ScreenView.route?.top ?? true)

    function follow() {
        if (wanted) slot.claim(root)
        else slot.release(root)
    }

    onWantedChanged: follow()
    Component.onCompleted: follow()
    Component.onDestruction: slot.release(root)
}
