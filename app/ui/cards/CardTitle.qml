import QtQuick
import QtQuick.Layouts
import Tandri

// The title of a card on a home page, with a small pill at its end.
RowLayout {
    id: root

    property string title
    property string badge
    property real badgePadding: 8
    property alias maximumLineCount: words.maximumLineCount

    spacing: 6

    TandriText {
        id: words
        Layout.fillWidth: true
        text: root.title
        size: 13.5
        weight: 800
        fontSizeMode: maximumLineCount === 1 ? Text.HorizontalFit : Text.FixedSize // it may end with a duration
        minimumPointSize: Theme.points(0.6 * scaledSize)
        Accessible.role: Accessible.Heading
    }
    CrispRectangle {
        implicitWidth: note.implicitWidth + 2 * root.badgePadding
        implicitHeight: note.implicitHeight + 6
        radius: height / 2
        color: Theme.palette.secondarySoft

        TandriText {
            id: note
            x: root.badgePadding
            y: 3
            text: root.badge
            size: 11
            weight: 700
            color: Theme.palette.secondary
        }
    }
}
