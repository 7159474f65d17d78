import Tandri

// When it was: a few minutes ago, or at a time of day.
ChipChoices {
    required property QuickSheetState sheet

    spacing: 6
    options: sheet.times
    selected: sheet.time
    onTapped: value => sheet.chooseTime(value)
}
