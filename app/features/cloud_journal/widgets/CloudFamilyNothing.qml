import QtQuick
import Tandri

// Stands where a family's journal has nothing yet.
TandriGroup {
    id: root

    property string title
    property string details

    padding: 20
    divided: false

    TandriText {
        width: parent.width
        text: root.title
        weight: 700
    }
    TandriText {
        width: parent.width
        above: 6
        text: root.details
        size: 13
        color: Theme.palette.textMuted
    }
}
