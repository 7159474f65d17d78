import Tandri

// Leads to the signs that call for help.
TandriRow {
    required property ParentingScreenState screen

    leading: TandriIconTile {
        icon: "health_and_safety"
        tint: Theme.palette.alertSoft
        foreground: Theme.palette.alert
    }
    title: qsTr("妈妈或宝宝不太对劲？")
    subtitle: qsTr("查看危险信号与联系方式")
    tappable: true
    onTap: screen.openSafety()
}
