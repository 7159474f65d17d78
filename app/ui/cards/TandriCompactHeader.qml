import QtQuick
import QtQuick.Layouts
import Tandri

// The compact card at the head of a page.
TandriSurface {
    id: root

    Layout.fillWidth: true

    property string eyebrow
    property string title
    property string subtitle
    property color cardColor: "#fffefc"
    property Item footer

    implicitWidth: 34 + texts.implicitWidth
    implicitHeight: 28 + texts.height + (footer ? 12 + below.implicitHeight : 0)
    raised: true
    color: Theme.palette.adaptCardSurface(cardColor)

    Column {
        id: texts
        x: 18
        y: 14
        width: root.width - 34
        spacing: 4

        TandriText {
            width: parent.width
            text: root.eyebrow
            size: 12
            weight: 600
            color: Theme.palette.textMuted
        }
        TandriText {
            width: parent.width
            text: root.title
            textStyle: TextStyle.TitleLarge
            Accessible.role: Accessible.Heading
        }
        TandriText {
            width: parent.width
            visible: text
            text: root.subtitle
            size: 12.5
            lineFactor: 1.45
            color: Theme.palette.textMuted
        }
    }
    Slot {
        id: below
        x: 18
        y: texts.y + texts.height + 12
        width: texts.width
        item: root.footer
        stretch: true
    }
}
