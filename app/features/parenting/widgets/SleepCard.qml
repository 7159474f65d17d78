import Tandri

// Starts and ends the baby's sleep; a tap on the card opens the one that runs.
TandriRadialTimerCard {
    readonly property var card: timer.card

    title: card.title
    badge: card.badge
    value: card.value
    caption: card.caption
    description: card.description
    progress: card.progress
    actionLabel: timer.busy ? qsTr("保存中") : timer.asleep ? qsTr("醒了") : qsTr("睡着了")
    active: timer.asleep
    busy: timer.busy
    tappable: timer.asleep
    onAction: timer.toggle()

    SleepTimer { id: timer }
}
