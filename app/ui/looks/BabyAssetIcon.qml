import QtQuick
import Tandri

// A care glyph by the path of its picture, such as "assets/icons/baby/kick.png": those that we know are drawn
// as symbols.
Item {
    id: root

    required property string asset
    property real size: 24
    property string semanticLabel
    property color color: /^(warning_soft|delete_soft)$/.test(name) ? Theme.palette.alert
        : /^(sleep|milk|success_check|stats)$/.test(name) ? Theme.palette.secondary
        : Theme.palette.primary // of a symbol

    readonly property var symbols: ({
        nav_today: "wb_sunny", nav_history: "history", nav_stats: "bar_chart", nav_settings: "tune",
        kick: "favorite", session: "edit_calendar", milk: "local_drink", heart: "favorite",
        mode_ten: "touch_app", mode_twelve: "schedule", timer: "timer", hiccup: "bubble_chart", note: "notes",
        success_check: "check_circle", history: "history", due_date: "calendar_today",
        active_period: "wb_sunny", manual_reminder: "alarm", smart_reminder: "notifications",
        warning_soft: "error", medical_tip: "health_and_safety", delete_soft: "delete", sleep: "bedtime",
        reminder: "notifications", stats: "bar_chart"
    })
    readonly property string name: asset.match(/^assets\/icons\/baby\/(\w+)\.png$/)?.[1] ?? ""
    readonly property string symbol: symbols[name] ?? ""

    implicitWidth: size
    implicitHeight: size
    Accessible.role: Accessible.Graphic
    Accessible.name: semanticLabel
    Accessible.ignored: !semanticLabel

    TandriIcon {
        anchors.centerIn: parent
        name: root.symbol
        size: 0.78 * root.size
        color: root.color
    }
    CrispImage {
        anchors.centerIn: parent
        width: root.size
        height: root.size
        source: root.symbol || !root.asset ? "" : "qrc:/" + root.asset
    }
}
