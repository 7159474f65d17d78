import QtQuick
import Tandri

PlaceholderPage {
    required property JournalEditorScreenState screen

    title: qsTr("写一段回忆")
    symbol: "edit_note"
    text: qsTr("写下今天的地方，还在准备中。")
}
