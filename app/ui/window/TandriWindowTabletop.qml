import QtQuick
import Tandri

// Offers controls for the lower half of a window that is folded like a laptop.
WindowClaim {
    property Component tabletop

    slot: TandriDisplayScope.tabletop
    offers: tabletop !== null
}
