import Tandri

// Two large tiles for a folded display beside the bed.
QuickActionGrid {
    id: root

    required property ParentingTodayScreenState screen

    actions: [
        timer.asleep ? {
            label: qsTr("醒了"), subtitle: qsTr("结束并保存"), icon: "nights_stay",
            tint: Theme.palette.primarySoft, foreground: Theme.palette.primary
        } : { label: qsTr("睡着了"), subtitle: qsTr("一键开始计时"), icon: "bedtime" },
        { label: qsTr("大小便"), subtitle: qsTr("快速记录"), icon: "water_drop" }
    ]
    onChosen: index => index === 0 ? timer.toggle() : root.screen.openDiaper()

    SleepTimer { id: timer }
}
