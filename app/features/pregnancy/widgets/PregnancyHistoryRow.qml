import Tandri

// Leads back to the pregnancy once the baby is born.
TandriRow {
    leading: TandriIconTile { icon: "menu_book" }
    title: qsTr("孕期记录")
    subtitle: qsTr("胎动、产检与孕期妈妈照护")
    tappable: true
}
