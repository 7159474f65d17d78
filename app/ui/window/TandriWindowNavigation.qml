import Tandri

// Offers the main pages to the window, which lists them in the strip of a system bar where there is one.
WindowClaim {
    property var destinations: [] // [{ label, icon }]
    property int selectedIndex: 0

    signal chosen(index: int)

    slot: TandriDisplayScope.navigation
}
