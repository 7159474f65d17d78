import Tandri

// Chooses one of a few values or, with `multiple`, any of them.
ChipChoices {
    id: root

    signal chosen(var selected)

    spacing: 6
    onTapped: value => {
        if (!multiple)
            return chosen(value)
        const others = Array.from(selected).filter(other => other !== value)
        chosen(isSelected(value) ? others : others.concat(value))
    }
}
