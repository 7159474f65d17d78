import Tandri

// Leads to the families of the account. It is there in cloud mode.
TandriRow {
    visible: link.open
    leading: TandriIconTile { icon: "diversity_3" }
    title: qsTr("我的家庭")
    subtitle: link.details
    tappable: true
    onTap: link.follow()

    FamilyLink { id: link }
}
