import Tandri

// A text that gets a little smaller before a word of it is broken.
TandriText {
    property real fullSize

    size: fullSize * Theme.wordFit(text, fullSize * Theme.textFactor, weight, width)
}
