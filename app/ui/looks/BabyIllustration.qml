import QtQuick
import Tandri

// One of our illustrations, such as "assets/illustrations/tandri_pregnancy.png", as wide or as high as asked.
CrispImage {
    required property string asset
    property string semanticLabel

    source: "qrc:/" + asset
    Accessible.role: Accessible.Graphic
    Accessible.name: semanticLabel
    Accessible.ignored: !semanticLabel
}
