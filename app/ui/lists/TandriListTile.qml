import Tandri

// A plain entry of a list, such as one of a menu: larger and lighter than a TandriRow.
TandriRow {
    chevron: false
    titleSize: 16
    titleWeight: 400
    subtitleSize: 14
    gap: 16
}
