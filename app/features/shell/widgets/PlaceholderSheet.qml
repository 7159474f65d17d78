import QtQuick
import Tandri

// A sheet whose content is still to come.
TandriSheet {
    id: root

    property string title
    property alias symbol: note.symbol
    property alias text: note.text

    Column {
        padding: 24
        spacing: 20

        TandriText {
            width: parent.width - 48
            horizontalAlignment: Text.AlignHCenter
            text: root.title
            textStyle: TextStyle.TitleMedium
            Accessible.role: Accessible.Heading
        }
        PlaceholderNote {
            id: note
            width: parent.width - 48
        }
    }
}
