pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property JournalEditorScreenState screen
    property JournalEditorPart writing // the text that was written in last, at first the first one

    function visit(part: JournalEditorPart) {
        if (writing && writing !== part) {
            writing.text.dropEmptyMarks()
            writing.text.deselect()
        }
        writing = part
    }

    function cursor(): int {
        writing.text.dropEmptyMarks()
        return writing.text.cursorPosition
    }

    // What is moved stays under the mouse: one more click moves it on, and not its neighbour back.
    function move(part: JournalEditorPart, up: bool) {
        const before = part.y
        screen.move(part.row.index, up, writing.row.index, cursor())
        parts.forceLayout()
        columnView.contentY = Math.max(0, columnView.contentY + part.y - before)
    }

    Component.onCompleted: if (screen.isNew) screen.writeOn()

    title: screen.isNew ? qsTr("写下小日常") : qsTr("编辑记录")
    actions: TandriIconButton {
        busy: root.screen.busy
        icon.name: "check"
        tooltip: qsTr("保存记录")
        onClicked: root.screen.save()
    }
    pinnedBar: Item { // the toolbar stays in sight when the text is scrolled past it
        readonly property real end: root.topPadding + toolbar.y + toolbar.height

        implicitHeight: pinned.implicitHeight + 4
        visible: root.columnView.contentY > end - pinned.height

        JournalEditorToolbar {
            id: pinned
            width: parent.width
            compact: true
            screen: root.screen
            writing: root.writing
        }
    }
    bottomBar: Column {
        JournalImportBar {
            width: parent.width
            screen: root.screen
        }
        TandriSaveBar {
            width: parent.width
            label: qsTr("保存记录")
            canSave: !root.screen.busy
            message: root.screen.error
            onSave: root.screen.save()
        }
    }

    UnsavedChangesGuard {
        dirty: root.screen.unkept // only when the disk does not take it
        busy: root.screen.saving || root.screen.importing !== "" // large photos and videos take a while
        failed: root.screen.error !== ""
        onWindowCloses: root.screen.keep()
    }
    BackHandler { onBackRequested: root.screen.leave() }

    Flow {
        Layout.fillWidth: true
        spacing: 12

        TandriActionChip {
            enabled: !root.screen.busy
            icon.name: "calendar_today"
            text: root.screen.date
            Accessible.description: qsTr("发生日期")
            onClicked: root.screen.chooseDate()
        }
        JournalDraftStatus {
            icon: "lock"
            text: qsTr("仅自己") + " · " + root.screen.status
            kept: qsTr("仅自己") + " · " + qsTr("草稿已保存在本机")
            maximumWidth: parent.width
        }
    }
    PillChoices {
        Layout.topMargin: 12
        enabled: !root.screen.busy
        options: root.screen.kinds
        selected: root.screen.kind
        onChosen: kind => root.screen.kind = kind
    }
    JournalEditorToolbar {
        id: toolbar
        screen: root.screen
        writing: root.writing
        trailing: TandriText {
            text: AppText.fill(qsTr("{0}/9 张 · {1}/1 段"), [root.screen.photos, root.screen.videos])
            size: 12
            color: Theme.palette.textMuted
        }
    }
    JournalInspirationPrompts {
        Layout.topMargin: 16
        visible: root.screen.isBlank && !root.screen.busy
        onChosen: (body, milestone) => {
            root.screen.suggestMilestone(milestone)
            root.writing.text.replaceAll(body)
        }
    }
    Column {
        id: parts
        Layout.fillWidth: true
        Layout.topMargin: 16
        spacing: 12

        Repeater {
            model: root.screen.parts

            JournalEditorPart {
                id: part
                width: parent.width
                screen: root.screen
                onVisited: root.visit(part)
                onMoved: up => root.move(part, up)
                onRemoved: root.screen.remove(row.index, root.writing.row.index, root.cursor())
            }
        }
    }
    TandriDivider {
        Layout.fillWidth: true
        Layout.topMargin: 16
        Layout.bottomMargin: 8
    }
    TandriTextField {
        enabled: !root.screen.busy
        compact: true
        icon: "auto_awesome"
        hint: qsTr("里程碑（可选，如：第一次翻身）")
        maxLength: 60
        countsCodePoints: true
        counted: false
        text: root.screen.milestone
        onChanged: text => root.screen.milestone = text
    }
    TandriText {
        Layout.alignment: Qt.AlignRight
        text: root.screen.length
        size: 12
        color: root.screen.tooLong ? Theme.palette.alert : Theme.palette.textMuted
    }
}
