import QtQuick
import QtQuick.Layouts
import Tandri

// One figure of the form. It says at once when a measure cannot be read as a number.
TandriTextField {
    id: root

    required property GrowthForm form
    required property string name // of the form's property
    readonly property real fullWidth: words.implicitWidth + 36 // that shows its hint whole

    Layout.preferredWidth: 1 // side by side both the same
    Layout.alignment: Qt.AlignTop
    text: form[name]
    error: form.isMeasure(text) ? "" : qsTr("请输入大于 0 的数值")
    inputMethodHints: Qt.ImhFormattedNumbersOnly
    enterKey: Qt.EnterKeyNext
    onChanged: text => form[name] = text

    TandriText {
        id: words
        visible: false
        text: root.hint + root.suffix
        size: root.size
    }
    Connections {
        target: root.form
        function onRefused(field: string) {
            if (field === root.name)
                root.forceActiveFocus(Qt.OtherFocusReason)
        }
    }
}
