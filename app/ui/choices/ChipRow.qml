import QtQuick
import QtQuick.Layouts
import Tandri

// Many chips to choose from, in one line that moves sideways. The chosen one is in view, else the focused one.
Flickable {
    id: root

    property alias options: chips.options // { value, label, icon, enabled, mark }
    property alias selected: chips.selected

    signal chosen(var value)

    function reveal() {
        const chip = chips.chipAt(chips.tabStop)
        if (!chip || width <= 0)
            return
        glide.to = Math.max(0, Math.min(chip.x + (chip.width - width) / 2, contentWidth - width))
        glide.restart()
    }

    Layout.fillWidth: true
    Layout.margins: -chips.x // that room takes no place: the chips stand in line with what is around them
    implicitHeight: chips.implicitHeight + 8
    contentWidth: chips.implicitWidth + 8
    flickableDirection: Flickable.HorizontalFlick
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    onWidthChanged: reveal()
    onContentWidthChanged: reveal()

    ChipChoices {
        id: chips
        x: 4 // room for focus rings
        y: 4
        width: 1e6 // one line
        spacing: 8
        onTabStopChanged: root.reveal()
        onTapped: value => root.chosen(value)
    }
    NumberAnimation {
        id: glide
        target: root
        property: "contentX"
        duration: Theme.duration
        easing.type: Easing.OutCubic
    }
}
