import QtQuick
import Tandri

// The brand: its mark beside the name.
Row {
    id: root

    property bool compact: false

    spacing: 10

    CrispImage {
        width: root.compact ? 36 : 48
        height: width
        anchors.verticalCenter: parent.verticalCenter
        radius: root.compact ? 10 : 14
        source: "qrc:/assets/brand/tandri_mark.png"
        Accessible.role: Accessible.Graphic
        Accessible.name: qsTr("岚栖品牌标志")
    }
    Column {
        anchors.verticalCenter: parent.verticalCenter

        TandriText {
            text: qsTr("岚栖")
            size: root.compact ? 18 : 24
            weight: 700
            lineFactor: 1.15
        }
        TandriText {
            text: "tandri"
            size: 12
            weight: 600
            color: Theme.palette.primary
        }
    }
}
