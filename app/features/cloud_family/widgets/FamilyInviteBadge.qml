import Tandri

// How an invitation stands.
TandriChip {
    property bool waiting

    color: waiting ? Theme.palette.primarySoft : Theme.palette.muted
    foreground: waiting ? Theme.palette.primary : Theme.palette.textMuted
}
