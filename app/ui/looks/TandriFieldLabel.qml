import Tandri

// The label above a field.
TandriText {
    size: 13
    weight: 600
    below: 8
}
