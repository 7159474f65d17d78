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
            Item { width: 1; height: 250 }
            TandriTextButton { id: last; text: "last" }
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
    }
}
