pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The rows of a menu or a select, with a search field when they are many. Arrows, Home and End move between
// them, a typed letter finds the next row that begins with it.
FocusScope {
    id: root

    property var options: [] // { value, label, icon, enabled }
    property int selected: -1
    property bool marksSelected: false
    property bool searchable: false
    property bool roomy: false

    property string query
    property int current: -1 // the row that had the keyboard last
    readonly property bool hasIcons: options.some(option => option.icon)

    signal chosen(int index)

    function matches(option: var): bool {
        return option.label.toLowerCase().includes(query.toLowerCase())
    }
    // To be called when the list is shown.
    function start(reason = Qt.PopupFocusReason) {
        query = ""
        search.takeText()
        if (searchable)
            search.forceActiveFocus(reason)
        else
            focusRow(selected, 1, "", reason) || focusRow(0, 1, "", reason)
        column.forceLayout() // new rows in the room of those before have no places yet
        showSelected()
    }
    // Again once the rows have their places.
    function showSelected() {
        const row = rows.itemAt(selected)
        if (row && !query && scroll.height > 0)
            scroll.scrollTo(row.y + (row.height - scroll.height) / 2)
    }
    // The next row from there on that can be chosen; a step of -1 looks upwards.
    function focusRow(from: int, step: int, beginning = "", reason = Qt.TabFocusReason): bool {
        for (let i = from; i >= 0 && i < rows.count; i += step) {
            const row = rows.itemAt(i)
            if (row.visible && row.enabled && row.text.toLowerCase().startsWith(beginning)) {
                row.forceActiveFocus(reason)
                return true
            }
        }
        return false
    }

    implicitWidth: Math.max(0, ...Array.from(column.children).map(row => row.implicitWidth))
    implicitHeight: layout.implicitHeight

    Keys.onPressed: event => {
        const letter = event.modifiers & ~Qt.ShiftModifier ? "" : event.text.trim().toLowerCase()
        switch (event.key) {
        case Qt.Key_Down: event.accepted = focusRow(search.activeFocus ? 0 : current + 1, 1); break
        case Qt.Key_Up: event.accepted = focusRow(current - 1, -1); break
        case Qt.Key_Home: event.accepted = focusRow(0, 1); break
        case Qt.Key_End: event.accepted = focusRow(rows.count - 1, -1); break
        default: event.accepted = letter !== "" && (focusRow(current + 1, 1, letter) || focusRow(0, 1, letter))
        }
    }

    ColumnLayout {
        id: layout
        anchors.fill: parent
        spacing: 0

        TandriTextField {
            id: search
            Layout.fillWidth: true
            Layout.bottomMargin: root.roomy ? 12 : 6
            visible: root.searchable
            icon: "search"
            searches: true
            hint: qsTr("搜索选项")
            leavesOnEscape: false
            text: root.query
            onChanged: text => root.query = text
            onSubmitted: if (!root.query && root.focusRow(root.selected, 1) || root.focusRow(0, 1)) root.chosen(root.current)
        }
        TandriText {
            Layout.fillWidth: true
            Layout.margins: root.roomy ? 16 : 12
            visible: !root.options.some(root.matches)
            text: qsTr("没有匹配的选项")
            color: Theme.palette.textMuted
        }
        TandriScrollView {
            id: scroll

            readonly property real beside: root.roomy ? 14 : 0 // for the scroll bar

            Layout.fillWidth: true
            Layout.rightMargin: -beside
            Layout.fillHeight: true
            onHeightChanged: root.showSelected()

            Column {
                id: column
                width: scroll.availableWidth - scroll.beside
                spacing: root.roomy ? 6 : 0
                onHeightChanged: root.showSelected()
                Keys.forwardTo: [root] // before the arrows scroll

                Repeater {
                    id: rows
                    model: root.options.length // the rows stay when only their texts change

                    TandriMenuAction {
                        required property int index
                        readonly property var option: root.options[index] ?? { label: "" }

                        width: column.width
                        horizontalPadding: root.roomy ? 12 : 16
                        verticalPadding: root.roomy ? 14 : 12
                        visible: root.matches(option)
                        enabled: option.enabled ?? true
                        text: option.label
                        icon.name: option.icon ?? ""
                        indented: root.hasIcons
                        selected: index === root.selected
                        marksSelected: root.marksSelected
                        onActiveFocusChanged: if (activeFocus) root.current = index
                        onClicked: root.chosen(index)
                        onDoubleClicked: {} // chooses once: the first click may have opened a folder
                    }
                }
            }
        }
    }
}
