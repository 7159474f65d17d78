import QtQuick
import Tandri

Rectangle {
    implicitHeight: column.height
    color: Theme.palette.background

    Column {
        id: column
        width: parent.width

        KickReminderFeedback { width: parent.width; failed: true; inset: true }
        KickReminderFeedback { width: parent.width; failed: true }
        KickReminderFeedback { width: parent.width }
    }
}
