import Tandri

// Chooses one of a few values or, with `multiple`, any of them; `selected` is then a list.
ChipChoices {
    id: root

    property bool multiple: false

    signal chosen(var selected)

    spacing: 6
    onTapped: value => {
        if (!multiple)
            return chosen(value)
        const others = selected.filter(other => other !== value)
        chosen(others.length < selected.length ? others : selected.concat(value))
    }
}
