import QtQuick.Layouts
import Tandri

// Figures side by side, equally wide and high: `HeroStatRow { HeroStat { … } HeroStat { … } }`. Large texts that
// do not fit so stand one below the other.
GridLayout {
    readonly property int count: Array.from(children).filter(child => child instanceof HeroStat).length

    columns: width >= count * 88 * Theme.textFactor ? count : 1
    rowSpacing: 8
    columnSpacing: 8
}
