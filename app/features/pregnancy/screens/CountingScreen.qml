import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property CountingScreenState screen

    title: screen.ten ? qsTr("数10次法") : qsTr("12小时计数")
    backText: qsTr("结束并保存")
    maxWidth: 640
    bottomBar: TandriSaveBar {
        label: qsTr("结束并保存")
        icon: "stop"
        canSave: root.screen.running
        onSave: root.screen.save()
    }

    BackHandler { onBackRequested: root.screen.leave() }

    // Half asleep, Space counts a kick, whatever was clicked. For ten seconds after a letter it is the note's, or
    // each blank would be one more kick.
    readonly property var typesOn: writing.running && seesNote ? note : button
    readonly property bool seesNote: topPadding + note.y < columnView.contentY + columnView.height
    readonly property bool onTop: ScreenView.route?.top ?? true

    onOnTopChanged: writing.stop()
    Timer {
        id: writing
        interval: 10000
    }
    // Later the first blank of what is written on counts a kick, until the letter behind it shows what it was.
    Timer {
        id: blank
        property int kicksBefore
        interval: 2000
    }
    PressWatcher { onPressed: blank.stop() }

    CountHero {
        id: hero
        Layout.fillWidth: true
        screen: root.screen
    }
    CareAdvice {
        screen: root.screen
        page: root.columnView
        room: Array.from([button, hint, others]).reduce((room, item) => room - item.Layout.topMargin - item.height,
            root.columnView.height - root.topPadding - hero.height)
    }
    KickButton {
        id: button
        page: root.columnView
        Layout.alignment: Qt.AlignHCenter
        Layout.topMargin: 24
        Component.onCompleted: forceActiveFocus() // the first key counts
        complete: root.screen.complete
        onClicked: root.screen.addKick()
        Keys.onPressed: event => {
            if (event.key === Qt.Key_Tab) blank.stop() // who goes on to the note has counted a kick
            if (event.key !== Qt.Key_Space || event.isAutoRepeat) return
            blank.kicksBefore = root.screen.kicks
            blank.restart()
        }

        Connections {
            target: root.screen
            function onBounced() { button.bounce() }
        }
    }
    TandriText {
        id: hint
        Layout.fillWidth: true
        Layout.topMargin: 14
        horizontalAlignment: Text.AlignHCenter
        text: root.screen.complete ? qsTr("已完成本次计数") : qsTr("感觉到一次胎动，就点一下")
        color: Theme.palette.textMuted
    }
    ButtonPair {
        id: others
        Layout.topMargin: 18
        spacing: 12
        stacked: false // the large button stays where it is

        TandriOutlinedButton {
            width: others.buttonWidth
            icon.name: "undo"
            text: qsTr("撤销上一次")
            enabled: root.screen.kicks > 0
            onClicked: root.screen.undoKick()
            onDoubleClicked: {} // is one, as for a kick
        }
        TandriOutlinedButton {
            width: others.buttonWidth
            icon.name: "bubble_chart"
            text: AppText.fill(qsTr("打嗝{0}"), [root.screen.hiccups > 0 ? " ×" + root.screen.hiccups : ""])
            onClicked: root.screen.addHiccup()
            onDoubleClicked: {} // nothing takes back a second one
        }
    }
    TandriFootnote {
        text: qsTr("打嗝是规律的轻跳，单独记录，不计入胎动次数。")
    }

    TandriSectionHeader {
        title: qsTr("这次胎动力度")
    }
    TandriSegmentedButton {
        id: strengths
        options: Array.from([1, 2, 3, 4, 5]).map(strength => ({ value: strength, label: String(strength) }))
        showCheckmark: false
        selected: root.screen.strength
        onChosen: strength => root.screen.strength = strength
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 8
        Layout.leftMargin: 4
        text: root.screen.strengthText
        size: 12.5
        color: Theme.palette.textMuted
    }

    TandriSectionHeader {
        title: qsTr("备注")

        TapHandler { onTapped: note.forceActiveFocus(Qt.MouseFocusReason) }
    }
    TandriTextField {
        id: note
        minLines: 2
        maxLines: 4
        hint: qsTr("添加备注（可选）")
        text: root.screen.note
        onActiveFocusChanged: {
            if (!activeFocus || !blank.running || !text) return
            blank.stop()
            if (root.screen.kicks > blank.kicksBefore) root.screen.undoKick()
            const words = input as TextEdit
            words.insert(words.cursorPosition, " ")
        }
        onChanged: text => {
            if (text.trim() !== root.screen.note.trim()) writing.restart() // blanks may be meant for kicks
            root.screen.note = text
        }
    }
}
