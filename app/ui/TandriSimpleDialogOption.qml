import QtQuick.Layouts
import Tandri

TandriMenuAction {
    Layout.fillWidth: true
}
