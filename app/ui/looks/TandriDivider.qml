import QtQuick
import Tandri

// A hairline between two parts.
CrispRectangle {
    implicitHeight: 1
    color: Theme.palette.border
}
