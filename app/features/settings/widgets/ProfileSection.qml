import QtQuick
import Tandri

// The baby's name and gender.
TandriFormSection {
    id: root

    required property SettingsScreenState screen

    title: qsTr("宝宝档案")

    SavedTextField {
        width: parent.width
        label: qsTr("宝宝姓名")
        hint: qsTr("宝宝的小名")
        text: root.screen.name
        maxLength: 12
        counted: false
        onChanged: text => root.screen.name = text
        onDone: root.screen.saveTexts()
    }
    TandriFieldLabel {
        width: parent.width
        above: 16
        text: qsTr("性别")
    }
    PillChoices {
        width: parent.width
        options: [
            { value: "unknown", label: qsTr("未设置") },
            { value: "boy", label: qsTr("男宝宝") },
            { value: "girl", label: qsTr("女宝宝") }
        ]
        selected: root.screen.gender
        onChosen: value => root.screen.gender = value
    }
}
