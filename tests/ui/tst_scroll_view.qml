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

    TestCase {
        name: "ScrollView"
        when: windowShown

        function test_aViewThatGrowsShowsItsBeginningAgain() {
            last.forceActiveFocus(Qt.TabFocusReason)
            tryVerify(() => view.contentItem.contentY > 100)
            view.height = 400
            tryCompare(view.contentItem, "contentY", 0)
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
    }
}
