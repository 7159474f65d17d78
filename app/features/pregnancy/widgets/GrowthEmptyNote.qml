import QtQuick
import Tandri

// Stands in for exams that are still to come.
Rectangle {
    property alias text: label.text

    implicitHeight: label.height + 36
    radius: 14
    color: Theme.palette.muted

    TandriText {
        id: label
        x: 16
        y: 18
        width: parent.width - 32
        size: 12
        horizontalAlignment: Text.AlignHCenter
        color: Theme.palette.textMuted
    }
}
