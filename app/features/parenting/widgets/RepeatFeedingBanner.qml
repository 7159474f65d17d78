import Tandri

// Records the last feeding once more, now.
TandriPrimaryActionBanner {
    required property ParentingTodayScreenState screen

    enabled: !screen.busy
    icon: "bolt"
    title: qsTr("再记一次上次喂养")
    subtitle: screen.lastFeeding
    actionLabel: qsTr("一键记下")
    onTap: screen.repeatFeeding()
}
