import QtQuick.Layouts
import Tandri

// Explains a group, under it.
TandriText {
    Layout.fillWidth: true
    above: 10
    leftPadding: 16
    rightPadding: 16
    size: 12
    lineFactor: 1.6
    color: Theme.palette.textMuted
}
