import QtQuick.Layouts
import Tandri

TandriText {
    Layout.fillWidth: true
    size: 12.5
    color: Theme.palette.textMuted
}
