import QtQuick
import QtQuick.Layouts
import Tandri

CareEditorPage {
    id: root

    required property ParentingRecordEditorState screen

    editor: screen
    title: screen.title
    removeText: qsTr("删除记录")
    saveText: qsTr("保存记录")

    TandriEditorHeader {
        Layout.fillWidth: true
        icon: root.screen.icon
        title: root.screen.kindName
        subtitle: root.screen.hint
        tint: root.screen.tint
        foreground: root.screen.foreground
    }

    TandriFormSection {
        title: qsTr("时间")
        card: false

        CareTimeRow {
            enabled: !root.screen.saving
            title: root.screen.isSleep ? qsTr("入睡时间") : qsTr("记录时间")
            time: root.screen.time
            tint: root.screen.tint
            foreground: root.screen.foreground
            onTap: root.screen.pickTime(false)
        }
        TandriSwitchListTile {
            width: parent.width
            visible: root.screen.isSleep
            enabled: !root.screen.saving
            leading: TandriIconTile {
                icon: "bedtime"
                tint: root.screen.tint
                foreground: root.screen.foreground
            }
            title: qsTr("仍在睡眠")
            value: root.screen.asleep
            onChanged: value => root.screen.asleep = value
        }
        CareTimeRow {
            visible: root.screen.isSleep && !root.screen.asleep
            enabled: !root.screen.saving
            icon: "wb_sunny"
            title: qsTr("醒来时间")
            time: root.screen.endTime
            tint: root.screen.tint
            foreground: root.screen.foreground
            onTap: root.screen.pickTime(true)
        }
    }

    Loader {
        Layout.fillWidth: true
        visible: root.screen.details !== ""
        Component.onCompleted: {
            if (root.screen.details)
                setSource("../widgets/" + root.screen.details + ".qml", { screen: root.screen })
        }
    }

    CareSection {
        title: qsTr("备注")

        CareField {
            screen: root.screen
            name: "note"
            label: qsTr("备注（可选）")
            maxLength: 1000
            counted: true
            minLines: 3
            maxLines: 3
        }
    }
}
