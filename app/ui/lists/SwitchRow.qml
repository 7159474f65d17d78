import Tandri

// A row of a list that ends in a switch, with the looks of a TandriRow. `icon.name` stands before its texts.
TandriSwitchListTile {
    id: root

    width: parent?.width ?? implicitWidth
    titleWeight: 600
    subtitleSize: 12.5
    subtitleGap: 2
    leading: TandriIconTile { icon: root.icon.name }
}
