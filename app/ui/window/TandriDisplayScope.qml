pragma Singleton
import QtQuick
import Tandri

// The window beyond its size: a system bar at one side, folds, and the places in it that pages can fill.
// Desktops report nothing of the kind. A platform that does sets `report`:
// { size, edge, features: [{ bounds, type: "fold" | "hinge" | "cutout" }] }
QtObject {
    enum Edge { None, Left, Right }

    property size windowSize // kept by the root view, like the two below
    property var padding: ({ left: 0, top: 0, right: 0, bottom: 0 }) // what the system covers at the edges
    property var windowFeatures: []
    property var report: null

    // A report for another size is about to be followed by one that fits.
    readonly property bool applies: report !== null && Math.abs(report.size.width - windowSize.width) < 0.5
                                    && Math.abs(report.size.height - windowSize.height) < 0.5
    readonly property int edge: applies ? report.edge : TandriDisplayScope.None
    readonly property var folds: windowFeatures.concat(applies ? report.features : []).filter(f => f.type === "fold")

    readonly property var verticalFold: folds.find(f => f.bounds.height > f.bounds.width) ?? null
    readonly property var horizontalFold: folds.find(f => f.bounds.width > f.bounds.height && f.bounds.top >= 160
                                                          && windowSize.height - f.bounds.bottom >= 180) ?? null

    readonly property real barWidth: edge === TandriDisplayScope.Left ? padding.left : padding.right
    readonly property bool hostsNavigation: edge !== TandriDisplayScope.None && barWidth >= 64
    readonly property WindowSlot navigation: WindowSlot {}
    readonly property WindowSlot tabletop: WindowSlot {}

    // Whether two panes fit side by side.
    function canSplit(width: real): bool {
        return width >= 620 * Math.max(1, Math.min(Theme.textFactor, 1.6))
    }
}
