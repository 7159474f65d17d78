import QtQuick
import Tandri

Rectangle {
    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 16
        y: 24
        width: Math.min(parent.width - 32, 600)

        KickSummaryHero { width: parent.width }
        KickTrendSection { width: parent.width }
    }
}
