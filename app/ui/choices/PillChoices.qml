import Tandri

// The single choices of a form.
ChipChoices {
    id: root

    property bool allowDeselect: false // a tap on the chosen pill reports `undefined`

    signal chosen(var value)

    spacing: 8
    bottomPadding: 14
    checksIcons: true
    outlineAlpha: Theme.palette.isNight ? 130 : 120
    onTapped: value => chosen(allowDeselect && isSelected(value) ? undefined : value)
}
