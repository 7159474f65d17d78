import QtQuick
import Tandri

// Says under an entry that the writing help had a part in it.
Item {
    id: root

    required property var attribution // { label, source }, or empty

    visible: attribution.label !== undefined
    implicitHeight: texts.height

    TandriIcon {
        name: "edit_note"
        size: 18
        color: Theme.palette.textMuted
    }
    Column {
        id: texts
        x: 26
        width: root.width - x
        spacing: 2

        TandriText {
            width: parent.width
            text: root.attribution.label ?? ""
            size: 12.5
            weight: 600
        }
        TandriText {
            width: parent.width
            text: root.attribution.source ?? ""
            size: 12
            color: Theme.palette.textMuted
        }
    }
}
