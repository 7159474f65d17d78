import QtQuick
import Tandri

// The round button over a page for what is done there most: `TandriPage { floatingButton: TandriFloatingButton { … } }`.
TandriIconButton {
    id: root

    variant: ButtonVariant.Primary
    iconSize: 26
    minimumWidth: 58
    minimumHeight: 58
    radius: 29

    SoftShadow {
        z: -1
        anchors.fill: parent
        radius: root.radius
        color: Theme.palette.heroShadow(Theme.palette.primarySoft)
        drop: 6
        blur: 20
    }
}
