import Tandri

// The second action.
TandriButton {
    variant: ButtonVariant.Outline
}
