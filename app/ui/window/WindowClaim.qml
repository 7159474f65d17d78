import QtQuick
import Tandri

// Claims a place of the window for its page, while nothing lies above that page.
Item {
    id: root

    required property WindowSlot slot
    property bool offers: true // has something to show there

    readonly property bool wanted: offers && visible && (ScreenView.route?.top ?? true)

    function follow() {
        if (wanted) slot.claim(root)
        else slot.release(root)
    }

    onWantedChanged: follow()
    Component.onCompleted: follow()
    Component.onDestruction: slot.release(root)
}
