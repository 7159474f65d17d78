import Tandri

TandriRow {
    id: root

    required property SettingsScreenState screen

    leading: TandriIconTile {
        icon: "cake"
        tint: Theme.palette.tertiarySoft
        foreground: Theme.palette.tertiary
    }
    title: qsTr("宝宝出生日期")
    subtitle: screen.birthDate || qsTr("未设置")
    trailing: screen.birthDate ? clear : choose
    tappable: true
    onTap: screen.pickBirthDate()

    TandriTextButton {
        id: choose
        visible: !root.screen.birthDate
        text: qsTr("设置")
        onClicked: root.screen.pickBirthDate()
    }
    TandriIconButton {
        id: clear
        visible: root.screen.birthDate
        icon.name: "close"
        tooltip: qsTr("清除宝宝出生日期")
        onClicked: {
            root.screen.clearBirthDate()
            if (choose.visible) choose.forceActiveFocus(focusReason)
        }
    }
}
