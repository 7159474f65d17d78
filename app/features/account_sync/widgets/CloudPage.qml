import QtQuick
import Tandri

// Holds the page of a workspace, and stands in for it while there is nothing to show there.
FocusScope {
    id: root

    required property CloudPageState shows
    default property alias page: place.data

    FocusScope {
        id: place
        anchors.fill: parent
        visible: !notice.active
        focus: visible
    }
    Loader {
        id: notice
        anchors.fill: parent
        active: root.shows.locked || root.shows.erased
        focus: active
        source: root.shows.locked ? "CloudUnavailable.qml" : "CloudErased.qml"
    }
}
