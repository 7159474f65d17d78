import QtQuick
import Tandri

// A hairline between two parts.
Rectangle {
    implicitHeight: 1
    color: Theme.palette.border
}
