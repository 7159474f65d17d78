import QtQuick
import Tandri

// A rounded card: fill, hairline and, when asked, its soft shadow. With an `endColor` the fill is a gradient.
// Colours glide when the look changes.
CrispRectangle {
    id: root

    property bool raised: false // has the shadow of a card
    property alias shadow: shadow

    radius: 22
    color: Theme.palette.card
    border.color: Theme.palette.border

    Behavior on color { ColorAnimation { duration: Theme.duration } }
    Behavior on endColor { ColorAnimation { duration: Theme.duration } }
    Behavior on border.color { ColorAnimation { duration: Theme.duration } }

    SoftShadow {
        id: shadow
        z: -1
        anchors.fill: parent
        visible: root.raised
        radius: root.radius
        color: Theme.palette.cardShadow
    }
}
