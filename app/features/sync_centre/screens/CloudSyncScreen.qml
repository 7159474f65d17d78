import QtQuick
import Tandri

CloudPage {
    id: root

    required property CloudSyncScreenState screen

    shows: screen

    TandriPage {
        id: page
        anchors.fill: parent
        title: qsTr("同步中心")
        loads: root.screen
        loadError: qsTr("暂时无法读取同步状态")
        retryLabel: qsTr("重新读取同步状态")

        CloudSyncOverview {
            screen: root.screen
            onReview: review.show()
        }
        CloudSyncSettings { screen: root.screen }
        CloudCareSection { screen: root.screen }
        CloudBabiesSection { screen: root.screen }
        CloudHistorySection { screen: root.screen }
        CloudReviewSection {
            id: review

            function show() {
                takeFocus()
                page.scrollTo(review)
            }

            screen: root.screen
        }
        Timer {
            interval: Theme.duration // once the page has come in
            running: review.visible
            onTriggered: if (root.screen.opensForReview()) review.show()
        }
        TandriFootnote { text: qsTr("暂停同步不会删除云端副本；已经发出的请求仍可能完成。") }
    }
}
