import QtQuick
import QtQuick.Layouts
import Tandri

// Where the code of an invitation is pasted or typed.
ColumnLayout {
    id: root

    required property CloudFamilyJoinScreenState screen
    readonly property alias field: field

    Layout.fillWidth: true
    spacing: 0

    TandriFormSection {
        title: qsTr("邀请口令")

        TandriTextField {
            id: field
            width: parent.width
            enabled: !root.screen.held && !root.screen.working
            hint: qsTr("粘贴家人发来的完整口令")
            text: root.screen.code
            error: root.screen.offered ? "" : root.screen.error
            minLines: 2
            maxLines: 3
            maxLength: 2048
            counted: false
            enterKey: Qt.EnterKeyDone
            inputMethodHints: Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
            onChanged: text => {
                root.screen.code = text
                if (root.screen.code !== text)
                    Qt.callLater(field.takeText)
            }
            onSubmitted: root.screen.proceed()
        }
        Flow {
            width: parent.width
            topPadding: 12
            bottomPadding: 12
            spacing: 8

            TandriOutlinedButton {
                width: Math.min(implicitWidth, parent.width)
                enabled: root.screen.ready
                icon.name: "content_paste"
                text: qsTr("粘贴口令")
                onClicked: {
                    root.screen.paste()
                    field.takeText()
                }
            }
            TandriTextButton {
                width: Math.min(implicitWidth, parent.width)
                visible: root.screen.code
                enabled: root.screen.ready
                text: qsTr("清空")
                onClicked: {
                    root.screen.code = ""
                    field.takeText()
                }
            }
        }
    }
    TandriFootnote { text: qsTr("核对只会查看邀请信息，确认加入后才会成为家庭成员。") }
}
