import QtQuick
import Tandri

// What a baby's profile says.
TandriGroup {
    id: root

    required property var profile // { name, gender, birthDate, dueDate }

    component Field: Item {
        id: field

        property string title
        property string value

        width: parent?.width ?? 0
        implicitHeight: Math.max(title.height, value.height) + 32

        TandriText {
            id: title
            x: 16
            y: 16
            text: field.title
            size: 15
            weight: 600
        }
        TandriText {
            id: value
            anchors.baseline: title.baseline
            x: title.x + title.width + 16
            width: parent.width - x - 16
            text: field.value
            size: 14
            color: Theme.palette.textMuted
            horizontalAlignment: Text.AlignRight
        }
    }

    dividerIndent: 16

    Field {
        title: qsTr("昵称")
        value: root.profile.name ?? ""
    }
    Field {
        title: qsTr("性别")
        value: root.profile.gender ?? ""
    }
    Field {
        title: qsTr("生日")
        value: root.profile.birthDate ?? ""
    }
    Field {
        title: qsTr("预产期")
        value: root.profile.dueDate ?? ""
    }
}
