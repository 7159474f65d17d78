import QtQuick
import QtQuick.Layouts
import Tandri

// Where the family leaves a sticker on a shared entry.
TandriSurface {
    id: root

    property alias entry: reactions.entry
    property alias family: reactions.family
    property alias shared: reactions.shared

    Layout.fillWidth: true
    implicitHeight: column.height + 32

    CloudJournalReactions { id: reactions }

    Column {
        id: column
        x: 16
        y: 16
        width: parent.width - 32
        spacing: 12

        RowLayout {
            width: parent.width
            spacing: 8

            TandriIcon {
                name: "favorite"
                size: 18
                color: Theme.palette.primary
            }
            TandriText {
                Layout.fillWidth: true
                text: qsTr("家人暖心回应")
                weight: 700
                Accessible.role: Accessible.Heading
            }
            TandriSpinner {
                visible: reactions.loading
                radius: 8
            }
        }
        TandriText {
            width: parent.width
            visible: reactions.unavailable
            text: qsTr("同步至云端后，家人可在这里留下抱抱与小心意。")
            size: 13
            lineFactor: 1.5
            color: Theme.palette.textMuted
        }
        TandriSegmentedButton {
            width: parent.width
            visible: !reactions.unavailable
            enabled: !reactions.busy
            options: reactions.stickers
            selected: reactions.own
            onChosen: reaction => reactions.react(reaction)
        }
        LiveText {
            width: parent.width
            visible: text && !reactions.unavailable
            text: reactions.names
            size: 12.5
            color: Theme.palette.textMuted
        }
    }
}
