import QtQuick
import QtQuick.Layouts
import Tandri

// Keeps the hospital's number at hand: to dial, to copy, to change.
TandriGroup {
    id: root

    dividerIndent: 0

    HospitalContactCard { id: contact }

    TandriRow {
        leading: TandriIconTile {
            icon: "local_hospital"
            tint: Theme.palette.primarySoft
            foreground: Theme.palette.primary
        }
        title: contact.name
        subtitle: contact.phone ? "" : qsTr("未设置医院 / 产科联系电话")
        trailing: TandriTextButton {
            text: contact.phone ? qsTr("修改") : qsTr("设置")
            onClicked: contact.openSettings()
        }
        footer: ColumnLayout {
            spacing: 12

            TandriText { // is read across a bed
                Layout.fillWidth: true
                visible: text
                text: contact.phone
                size: 24
                weight: 700
                lineFactor: 1.3
            }
            TandriFilledButton {
                visible: !contact.phone
                expands: true
                icon.name: "edit"
                text: qsTr("去设置联系电话")
                onClicked: contact.openSettings()
            }
            ButtonPair {
                id: ways
                visible: contact.phone

                TandriFilledButton {
                    width: ways.buttonWidth
                    icon.name: "call"
                    text: qsTr("一键拨号")
                    onClicked: contact.dial()
                }
                TandriOutlinedButton {
                    width: ways.buttonWidth
                    icon.name: "content_copy"
                    text: qsTr("复制号码")
                    onClicked: contact.copy()
                }
            }
        }
    }
    CrispRectangle {
        width: parent.width
        implicitHeight: urgent.implicitHeight + 24
        radius: root.innerRadius
        joined: Qt.TopEdge
        color: Theme.palette.alertSoft

        RowLayout {
            id: urgent
            x: 16
            y: 12
            width: parent.width - 32
            spacing: 10

            TandriIcon {
                name: "emergency"
                size: 20
                color: Theme.palette.alert
            }
            TandriText {
                Layout.fillWidth: true
                text: qsTr("情况紧急时，请直接拨打当地急救电话或前往急诊。")
                size: 13
                weight: 700
                color: Theme.palette.alert
            }
        }
    }
}
