import QtQuick
import Tandri

// The small link to more that ends a section's title.
TapArea {
    id: root

    property string label

    signal tap()

    implicitWidth: 12 + words.implicitWidth + arrow.width
    implicitHeight: Math.max(36, words.implicitHeight)
    radius: 8
    text: label
    onClicked: tap()

    TandriText {
        id: words
        x: 6
        width: root.width - 12 - arrow.width
        anchors.verticalCenter: parent.verticalCenter
        text: root.label
        size: 13
        weight: 600
        color: Theme.palette.primary
        maximumLineCount: 1
        Accessible.ignored: true
    }
    TandriIcon {
        id: arrow
        x: words.x + Math.min(words.width, words.implicitWidth)
        anchors.verticalCenter: parent.verticalCenter
        name: "chevron_right"
        size: 18
        color: Theme.palette.primary
    }
}
