pragma ComponentBehavior: Bound
import QtQuick
import Tandri

Rectangle {
    id: page

    readonly property var icons: ["nav_today", "nav_history", "nav_stats", "nav_settings", "kick", "session", "milk",
        "heart", "mode_ten", "mode_twelve", "timer", "hiccup", "note", "success_check", "history", "due_date",
        "active_period", "manual_reminder", "smart_reminder", "warning_soft", "medical_tip", "delete_soft", "sleep",
        "reminder", "stats"]
    readonly property var drawings: ["pregnancy", "postpartum", "memory_book", "care_support", "daily_journal", "baby_growth"]

    implicitHeight: column.height + 48
    color: Theme.palette.background

    Column {
        id: column
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 24

        TandriWordmark {}
        TandriWordmark { compact: true }
        Flow {
            width: parent.width
            spacing: 8
            Repeater {
                model: page.icons
                BabyAssetIcon {
                    required property string modelData
                    asset: "assets/icons/baby/" + modelData + ".png"
                    size: 32
                }
            }
        }
        BabyAssetIcon { asset: "assets/brand/tandri_mark.png"; size: 52 }
        Flow {
            width: parent.width
            spacing: 16
            Repeater {
                model: page.drawings
                TandriNightArt {
                    required property string modelData
                    width: 168
                    source: "qrc:/assets/illustrations/tandri_" + modelData + ".png"
                }
            }
            BabyIllustration { height: 80; asset: "assets/illustrations/tandri_memory_book.png" }
            BabyIllustration { width: 280; asset: "assets/illustrations/tandri_memory_book.png" }
        }
    }
}
