pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// Shows one of several pages. A page is built when it is first shown, and kept from then on: with its scroll
// position, its inputs and its focus. `page` gives the state of the page at an index:
//
//   RetainedTabView { index: screen.tab; count: 5; page: index => screen.page(index) }
FocusScope {
    id: root

    property int index: 0
    property int count: 0
    property var page: index => null
    property string key // another one: all pages are let go and built anew

    onKeyChanged: {
        pages.model = 0
        pages.model = Qt.binding(() => count)
    }

    Repeater {
        id: pages
        model: root.count
        ScreenView {
            id: view
            required property int index
            readonly property bool current: index === root.index

            function follow() {
                if (!current)
                    screen?.snackBars.clear()
                else if (!screen)
                    screen = root.page(index)
            }

            anchors.fill: parent
            visible: current
            focus: current
            onCurrentChanged: follow()
            Component.onCompleted: follow()
        }
    }
}
