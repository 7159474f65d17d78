import Tandri

// An illustration with a soft glow behind it at night.
CrispImage {
    halo: Theme.palette.isNight
}
