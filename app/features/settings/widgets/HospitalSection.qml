import QtQuick
import Tandri

// The contact that the warning pages show.
Column {
    id: root

    required property SettingsScreenState screen

    Connections {
        id: opening
        target: root.Window.window
        enabled: root.screen.opensAtPhone
        function onAfterAnimating() { // the layout is done
            if (!phone.visible) return
            opening.enabled = false
            phone.forceActiveFocus(Qt.OtherFocusReason)
        }
    }
    TandriFormSection {
        width: parent.width
        title: qsTr("医院 / 产科")

        Column {
            width: parent.width
            spacing: 16
            bottomPadding: 12

            SavedTextField {
                width: parent.width
                label: qsTr("医院 / 产科名称")
                hint: qsTr("例如 市妇幼产科")
                maxLength: 60 // as the cloud takes it
                enterKey: root.screen.hospitalPhone ? Qt.EnterKeyDone : Qt.EnterKeyNext // one that is there would be typed over
                countsCodePoints: true
                text: root.screen.hospitalName
                onChanged: text => root.screen.hospitalName = text
                onDone: root.screen.saveTexts()
            }
            SavedTextField {
                id: phone
                width: parent.width
                label: qsTr("联系电话")
                hint: qsTr("产科电话、医生电话或急救电话")
                inputMethodHints: Qt.ImhDialableCharactersOnly
                maxLength: 40
                countsCodePoints: true
                text: root.screen.hospitalPhone
                onChanged: text => root.screen.hospitalPhone = text
                onDone: root.screen.saveTexts()
            }
        }
    }
    TandriFootnote {
        width: parent.width
        text: qsTr("胎动明显变少、或产后出现危险信号时，会在提示页显示这里的联系方式。")
    }
}
