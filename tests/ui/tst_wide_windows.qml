import QtQuick
import QtTest
import Tandri

Item {
    id: window
    width: 1600
    height: 900

    AdaptiveScaffold {
        id: scaffold
        z: 1
        destinations: [{ label: "a", icon: "add" }, { label: "b", icon: "edit" }]
        Item { id: body; anchors.fill: parent }
    }
    TandriMasterDetail {
        id: panes
        height: 600
        master: Item { id: master; TandriTextButton { id: inMaster } }
        detail: Item { id: detail; TandriTextButton { id: inDetail } }
        onClose: selected = false
    }
    TandriAdaptiveColumns {
        id: columns
        primary: Item { id: primary; implicitHeight: 100 }
        secondary: Item { id: secondary; implicitHeight: 50 }
    }
    TandriFoldFrame {
        id: frame
        width: 1000
        height: 800
        Item { id: content; anchors.fill: parent }
        Component { id: deck; Item { objectName: "deck" } }
        TandriWindowTabletop { id: first; tabletop: deck }
        TandriWindowTabletop { id: second; visible: false; tabletop: deck }
    }
    AppWindowFrame {
        id: wide
        anchors.fill: parent
        visible: false
        TandriScrollView {
            id: scroll
            anchors.fill: parent
            Item { implicitHeight: 5000 }
        }
    }
    TandriSnackBar {
        id: message
        bars: Navigator.snackBars
    }
    SignalSpy { id: chosen; target: scaffold; signalName: "chosen" }

    TestCase {
        name: "WideWindows"
        when: windowShown

        function report(edge, barWidth, features) {
            const onLeft = edge === TandriDisplayScope.Left
            TandriDisplayScope.windowSize = Qt.size(1000, 800)
            TandriDisplayScope.padding = { left: onLeft ? barWidth : 0, top: 10, right: onLeft ? 0 : barWidth, bottom: 0 }
            TandriDisplayScope.report = { size: Qt.size(1000, 800), edge: edge, features: features ?? [] }
        }
        function cleanup() {
            TandriDisplayScope.padding = { left: 0, top: 0, right: 0, bottom: 0 }
            TandriDisplayScope.report = null
        }

        function test_barOrRail_data() {
            return [
                { tag: "1100x780", width: 1100, height: 780, rail: 88 },
                { tag: "839x900", width: 839, height: 900, rail: 0 },
                { tag: "840x479", width: 840, height: 479, rail: 0 },
                { tag: "840x480", width: 840, height: 480, rail: 88 },
                { tag: "1179x780", width: 1179, height: 780, rail: 88 },
                { tag: "1180x780", width: 1180, height: 780, rail: 192 },
                { tag: "bar at the left", width: 280, height: 300, edge: TandriDisplayScope.Left, rail: 72 },
                { tag: "bar at the right", width: 900, height: 300, edge: TandriDisplayScope.Right, rail: 72 },
                { tag: "too narrow for it", width: 279, height: 300, edge: TandriDisplayScope.Left, rail: 0 }
            ]
        }
        function test_barOrRail(data) {
            if (data.edge) report(data.edge, 40)
            scaffold.width = data.width
            scaffold.height = data.height
            scaffold.forceActiveFocus()
            const right = data.edge === TandriDisplayScope.Right
            const place = body.mapToItem(scaffold, 0, 0)
            compare(body.width, Math.min(data.width - data.rail, 1240))
            compare(place.x, right ? 0 : data.rail + (data.width - data.rail - body.width) / 2)
            compare(body.height < data.height, data.rail === 0)
            const size = Qt.size(body.width, body.height)
            scaffold.visible = false // below another page: nothing there may move
            compare(Qt.size(body.width, body.height), size)
            scaffold.visible = true

            chosen.clear()
            if (data.rail) mouseClick(scaffold, right ? data.width - 36 : 36, data.height > 400 ? 180 : 140)
            else mouseClick(scaffold, data.width * 0.6, data.height - 35)
            compare(chosen.count, 1)

            keyClick(Qt.Key_Tab) // keys: to the chosen place, to the next one, choose it
            compare(window.Window.activeFocusItem.text, "a")
            keyClick(data.rail ? Qt.Key_Down : Qt.Key_Right)
            keyClick(Qt.Key_Return)
            compare(chosen.count, 2)
            compare(chosen.signalArguments[1][0], 1)
        }

        function test_panes_data() {
            const fold = (left, width) => [{ type: "fold", bounds: Qt.rect(left, 0, width, 800) }]
            return [
                { tag: "619", width: 619, master: 619, detail: 619 },
                { tag: "620", width: 620, master: 300, detail: 319 },
                { tag: "640", width: 640, master: 300, detail: 339 },
                { tag: "1000", width: 1000, master: 388, detail: 611 },
                { tag: "fold", width: 1000, master: 500, detail: 480, features: fold(500, 20) },
                { tag: "fold far left", width: 1000, master: 280, detail: 719, features: fold(200, 0) },
                { tag: "hinge", width: 1000, master: 388, detail: 611, features: [{ type: "hinge", bounds: Qt.rect(500, 0, 20, 800) }] }
            ]
        }
        function test_panes(data) {
            report(TandriDisplayScope.None, 0, data.features)
            panes.width = data.width
            const split = data.width >= 620
            for (const selected of [false, true]) {
                panes.selected = selected
                compare(master.visible, split || !selected)
                compare(detail.visible, split || selected)
                compare(master.width, data.master)
                compare(detail.width, data.detail)
                compare(detail.mapToItem(panes, detail.width, 0).x, data.width)
            }
        }

        function test_theKeyboardIsSeenInTheListAgain() {
            panes.width = 1000
            for (const reason of [Qt.TabFocusReason, Qt.MouseFocusReason]) {
                inMaster.forceActiveFocus()
                panes.selected = true
                inDetail.forceActiveFocus(reason)
                panes.selected = false
                verify(inMaster.activeFocus)
                compare(inMaster.visualFocus, reason === Qt.TabFocusReason)
            }
        }

        function test_theWheelScrollsFromBesideTheContent() {
            wide.z = 2
            wide.visible = true
            compare(scroll.width, 1400)
            for (const x of [20, 1580, 800]) {
                const before = scroll.contentItem.contentY
                mouseWheel(wide, x, 400, 0, -120)
                tryVerify(() => scroll.contentItem.contentY > before)
            }
            wide.visible = false
        }

        function test_messagesInAPane() {
            const card = message.children[0]
            for (const [width, expected] of [[1600, 420], [500, 420], [400, 368]]) {
                message.width = width
                compare(card.width, expected)
            }
        }

        function test_columns() {
            columns.width = 619
            compare(secondary.mapToItem(columns, 0, 0), Qt.point(0, 116))
            compare(columns.implicitHeight, 166)
            columns.width = 700
            compare(secondary.mapToItem(columns, 0, 0), Qt.point(360, 0))
            compare(secondary.width, 340)
            compare(columns.implicitHeight, 100)
        }

        function test_systemBar_data() {
            return [
                { tag: "63.9", edge: TandriDisplayScope.Left, width: 63.9, hosts: false },
                { tag: "64", edge: TandriDisplayScope.Left, width: 64, hosts: true },
                { tag: "right", edge: TandriDisplayScope.Right, width: 64, hosts: true }
            ]
        }
        function test_systemBar(data) {
            scaffold.width = 900
            scaffold.height = 700
            const left = data.edge === TandriDisplayScope.Left ? 0 : 1000 - data.width
            report(data.edge, data.width, [{ type: "cutout", bounds: Qt.rect(left + 10, 0, 20, 40) },
                                           { type: "cutout", bounds: Qt.rect(500, 0, 20, 90) }])
            compare(content.width, 1000 - data.width)
            compare(body.width, data.hosts ? 900 : 828)
            const mark = findChild(frame, "rail-mark")
            compare(mark !== null, data.hosts)
            if (!data.hosts) return
            compare(mark.mapToItem(frame, 0, 0).y, 40 + 8 + 6)
            chosen.clear()
            scaffold.visible = false
            compare(mark.visible, false) // nobody offers places
            scaffold.visible = true
            scaffold.z = -1
            waitForRendering(frame)
            mouseClick(frame, left + 32, 800 - 8 - 24)
            scaffold.z = 1
            compare(chosen.count, 1)
        }

        function test_tabletop() {
            const shown = () => findChild(frame, "duo-tabletop-deck").visible
            for (const [top, bottom, folded] of [[159, 200, false], [160, 620, true], [160, 621, false]]) {
                report(TandriDisplayScope.None, 0, [{ type: "fold", bounds: Qt.rect(0, top, 1000, bottom - top) }])
                compare(shown(), folded)
                compare(content.height, (folded ? top : 800) - 10)
            }
            report(TandriDisplayScope.None, 0, [{ type: "fold", bounds: Qt.rect(0, 400, 1000, 0) }])
            second.tabletop = null
            second.visible = true // has nothing to show
            verify(shown())
            second.tabletop = deck // claims it; the release of the first changes nothing
            first.visible = false
            verify(shown())
            second.visible = false
            verify(!shown())
            first.visible = true
            verify(shown())
        }
    }
}
