import QtQuick
import Tandri

// Each of its buttons goes when it has done its work: the keyboard stays with the row itself.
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
        Accessible.description: root.title
        onClicked: {
            nextItemInFocusChain(false).forceActiveFocus(focusReason)
            root.screen.pickBirthDate()
        }
    }
    TandriIconButton {
        id: clear
        visible: root.screen.birthDate
        icon.name: "close"
        tooltip: qsTr("清除宝宝出生日期")
        onClicked: {
            nextItemInFocusChain(false).forceActiveFocus(focusReason)
            root.screen.clearBirthDate()
        }
    }
}
