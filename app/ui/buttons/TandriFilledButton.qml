import Tandri

// The main action.
TandriButton {
    variant: ButtonVariant.Primary
}
