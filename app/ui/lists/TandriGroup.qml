pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A rounded card that stacks its rows, with hairlines between them.
TandriSurface {
    id: root

    Layout.fillWidth: true

    default property alias rows: column.data
    property color tint: "#fffefc"
    property real padding: 0
    property real bottomPadding: padding
    property bool divided: true
    property real dividerIndent: 64

    readonly property real innerRadius: Math.max(0, radius - 1 - padding) // of what fills the corners
    readonly property bool alerting: tint === Qt.color("#fbeaec") || tint === Theme.palette.alertSoft
    property var seams: [] // where one row ends and the next begins

    implicitWidth: column.implicitWidth + 2 * column.x
    implicitHeight: column.y + column.height + bottomPadding + 1
    raised: true
    color: Theme.palette.adaptCardSurface(tint)
    border.color: alerting && Theme.palette.isNight ? Qt.alpha(Theme.palette.alert, 72 / 255) : Theme.palette.border

    Column {
        id: column
        x: 1 + root.padding
        y: 1 + root.padding
        width: root.width - 2 * x
        spacing: root.divided ? 1 : 0
        onPositioningComplete: root.seams = Array.from(visibleChildren).filter(row => row.height > 0).slice(1).map(row => row.y - 1)
    }
    Repeater {
        model: root.divided ? root.seams.length : 0
        TandriDivider {
            required property int index
            x: column.x + root.dividerIndent
            y: column.y + root.seams[index]
            width: column.width - root.dividerIndent
        }
    }
}
