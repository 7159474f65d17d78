import QtQuick
import QtQuick.Layouts
import Tandri

// The language picker. Compact, it is a label with the current language; otherwise a row.
TandriPopupMenuButton {
    id: root

    property bool compact: false

    // Each language is named in its own script, whatever the current one is.
    readonly property var languages: [
        { value: "system", label: qsTr("跟随系统") },
        { value: "zh-Hans", label: "简体中文" },
        { value: "zh-Hant", label: "繁體中文" },
        { value: "en", label: "English" }
    ]

    current: languages.find(language => language.value === AppLocale.languageSetting).label
    inline: compact
    tooltip: qsTr("语言")
    options: languages.map(language => ({
        value: language.value,
        label: language.label,
        icon: language.value === AppLocale.languageSetting ? "check" : ""
    }))
    child: RowLayout {
        spacing: root.compact ? 2 : 10
        TandriIcon {
            visible: !root.compact
            name: "language"
            size: 20
        }
        TandriText {
            Layout.fillWidth: true
            text: root.current
            size: root.compact ? 14 : 16
            weight: root.compact ? 400 : 600
            color: root.compact ? Theme.palette.textMuted : Theme.palette.text
            maximumLineCount: 2
        }
        TandriIcon {
            visible: root.compact
            name: "unfold_more"
            size: 18
            color: Theme.palette.textMuted
        }
    }
    onChosen: value => {
        if (!AppLocale.trySelect(value))
            ScreenView.snackBars.show(qsTr("语言设置未能保存，请重试"))
    }
}
