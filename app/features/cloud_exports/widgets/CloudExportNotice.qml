import QtQuick
import QtQuick.Layouts
import Tandri

// Says in a box of its own how something stands, or that it has failed.
TandriSurface {
    id: root

    property alias text: label.text
    property bool failure: false

    Layout.fillWidth: true
    Layout.topMargin: 12
    visible: text
    implicitHeight: label.implicitHeight + 24
    radius: 16
    color: failure ? Theme.palette.alertSoft : Theme.palette.tertiarySoft

    LiveText {
        id: label
        x: 16
        y: 12
        width: root.width - 32
        size: 13.5
        lineFactor: 1.5
    }
}
