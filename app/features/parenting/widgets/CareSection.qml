import QtQuick
import QtQuick.Layouts
import Tandri

// A titled card of fields.
TandriFormSection {
    default property alias fields: column.data

    ColumnLayout {
        id: column
        width: parent.width
        spacing: 16
    }
    Item {
        width: parent.width
        implicitHeight: 12
    }
}
