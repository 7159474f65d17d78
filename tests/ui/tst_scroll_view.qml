import QtQuick
import QtTest
import Tandri

Item {
    width: 200
    height: 400

    TandriScrollView {
        id: view
        width: 200
        height: 60
        focus: true
        Column {
            width: 200
            Item { id: above; width: 1; height: 250 }
            TandriTextButton { id: last; text: "last" }
        }
    }

    TandriScrollView {
        id: page
        y: 100
        width: 200
        height: 60
        SelectableText {
            id: entry
            width: 200
            text: "one line\n".repeat(30)
        }
    }

    TandriScrollView {
        id: form
        y: 200
        width: 200
        height: 200
        Column {
            width: 200
            TandriTextField { id: note; width: 200; text: "one\ntwo\nthree"; minLines: 6; maxLines: 6 }
            Item { width: 1; height: 400 }
        }
    }

    TandriScrollView {
        id: diary
        width: 100
        height: 60
        Column {
            width: diary.width
            Item { width: 1; height: 60000 / diary.width }
            TandriTextField { id: story; width: diary.width; text: "one" }
            Item { width: 1; height: 900 }
        }
    }

    TandriTextField { id: letter; y: 400; text: "She laughed when she saw the ducks in the park"; minLines: 2; maxLines: 9 }

    TestCase {
        name: "ScrollView"
        when: windowShown

        function test_aViewThatGrowsShowsItsBeginningAgain() {
            last.forceActiveFocus(Qt.TabFocusReason)
            tryVerify(() => view.contentItem.contentY > 100)
            view.height = 400
            tryCompare(view.contentItem, "contentY", 0)
        }

        function test_aTabThatIsShownAgainIsWhereItWasLeft() {
            view.height = 60
            last.forceActiveFocus(Qt.TabFocusReason)
            tryVerify(() => view.contentItem.contentY > 100)
            for (const hiddenFirst of [true, false]) { // the tab before takes the focus earlier than the one behind
                view.scrollTo(0)
                tryCompare(view.contentItem, "contentY", 0)
                if (hiddenFirst) view.visible = false
                page.forceActiveFocus()
                view.visible = false
                view.visible = true
                last.forceActiveFocus(Qt.OtherFocusReason)
                wait(300) // until it would have moved
                compare(view.contentItem.contentY, 0)
            }
        }

        function test_whatIsLeftIsSeenWhereMuchHasGone() {
            view.height = 60
            view.scrollTo(Infinity)
            tryVerify(() => view.contentItem.contentY > 100)
            above.height = 0
            tryCompare(view.contentItem, "contentY", 0)
            above.height = 250
        }

        function test_aSelectionPulledBeyondTheEdgeTakesThePageAlong() {
            mousePress(entry, 10, 10)
            mouseMove(entry, 30, 30)
            mouseMove(entry, 30, 100)
            tryVerify(() => entry.selectionEnd === entry.length)
            tryVerify(() => page.contentItem.contentY > 300)
            mouseRelease(entry, 30, 100)
        }

        function test_aFingerScrollsATextThatIsOnlyRead() {
            const finger = touchEvent(entry)
            finger.press(0, entry, 30, 50).commit()
            for (let y = 40; y > -60; y -= 10, wait(5)) finger.move(0, entry, 30, y).commit()
            verify(page.contentItem.contentY > 0)
            finger.release(0, entry, 30, -60).commit()
            tryCompare(page.contentItem, "moving", false)
            page.contentItem.contentY = 0
        }

        function test_aFingerScrollsAFormByItsFields() {
            const finger = touchEvent(form)
            for (const from of [40, 130]) { // on the text and below it
                form.contentItem.contentY = 0
                finger.press(0, form, 100, from).commit()
                for (let y = from - 10; y > from - 120; y -= 10, wait(5)) finger.move(0, form, 100, y).commit()
                verify(form.contentItem.contentY > 0)
                finger.release(0, form, 100, from - 110).commit()
                tryCompare(form.contentItem, "moving", false)
            }
        }

        function test_aLongTextPastedIntoAFieldLeavesThePageThere() {
            const inner = note.input.parent.parent
            form.contentItem.contentY = 0
            note.input.forceActiveFocus(Qt.TabFocusReason)
            note.input.clear()
            note.input.insert(0, "one line\n".repeat(60))
            tryVerify(() => inner.contentY > 500)
            compare(form.contentItem.contentY, 0)
        }

        function test_theWheelScrollsAFormByItsFields() {
            for (const lines of [1, 20]) { // all of it is seen, and it has been scrolled to its end
                form.contentItem.contentY = 0
                note.text = "one line\n".repeat(lines)
                const inner = note.input.parent.parent
                inner.contentY = Math.max(0, inner.contentHeight - inner.height)
                tryVerify(() => {
                    mouseWheel(note, 100, 60, 0, -120) // the first ones may be too early for Qt
                    return form.contentItem.contentY > 30
                })
                tryCompare(form.contentItem, "moving", false)
            }
        }

        function test_aFieldIsAsHighAsItsLinesAtEachWidth() {
            const input = letter.input, view = input.parent.parent.parent
            for (letter.width = 260; letter.width > 100; letter.width -= 4) {
                wait(20)
                tryCompare(view, "range", 0)
                tryVerify(() => view.height === Math.max(2, input.lineCount) * input.contentHeight / input.lineCount)
            }
        }

        function test_aTextThatIsWrittenStaysInSightWhenTheWindowChanges() {
            story.forceActiveFocus()
            const seen = () => Math.abs(story.mapToItem(diary, 0, 0).y) < 60
            tryVerify(seen)
            for (const width of [200, 100]) {
                story.input.focusReason = width === 200 ? Qt.MouseFocusReason : Qt.OtherFocusReason
                diary.width = width
                tryVerify(seen)
                wait(300) // also once all has come to rest
                verify(seen())
            }
            diary.scrollTo(0) // who has scrolled away is left there
            tryCompare(diary.contentItem, "contentY", 0)
            diary.width = 200
            wait(300)
            compare(diary.contentItem.contentY, 0)
        }
    }
}
