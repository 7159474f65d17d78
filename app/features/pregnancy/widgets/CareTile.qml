import QtQuick
import Tandri

// The badge of a row with a care glyph in it.
CrispRectangle {
    id: root

    required property string asset
    property string semanticLabel

    implicitWidth: 38
    implicitHeight: 38
    radius: 12
    color: Theme.palette.adaptTileSurface("#f3f5f0")

    BabyAssetIcon {
        anchors.centerIn: parent
        asset: root.asset
        semanticLabel: root.semanticLabel
        size: 26
    }
}
