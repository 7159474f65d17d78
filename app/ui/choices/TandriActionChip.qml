import Tandri

// A pill that does something.
TandriChoiceChip {
    iconSize: 16
}
