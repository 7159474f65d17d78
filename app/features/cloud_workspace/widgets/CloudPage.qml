import QtQuick
import Tandri

// Holds the page of a workspace, and stands in for it while there is nothing to show there.
FocusScope {
    id: root

    property CloudPageState shows // a page with another kind of state says itself when it is locked
    property bool locked: shows?.locked ?? false
    readonly property bool erased: shows?.erased ?? false
    default property alias page: place.data

    FocusScope {
        id: place
        anchors.fill: parent
        visible: !notice.active
        focus: visible
        Component.onCompleted: children[0].focus = true // the keys scroll it at once
    }
    Loader {
        id: notice
        anchors.fill: parent
        active: root.locked || root.erased
        focus: active
        source: root.locked ? "CloudUnavailable.qml" : "CloudErased.qml"
    }
}
