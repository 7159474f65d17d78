import Tandri

// An action of low emphasis.
TandriButton {
    variant: ButtonVariant.Ghost
}
