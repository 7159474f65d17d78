import QtQuick
import QtQuick.Templates as T
import Tandri

// Scrolls its one child, which may also be a ListView, by wheel, touch, scroll bar and keys, and brings the
// focused control into view.
T.ScrollView {
    id: root

    property real corner: 0 // radius of the card that it fills: the scroll bar stays inside
    property real covered: 0 // so much of its top lies under something else
    property real coveredBelow: 0 // and so much of its bottom

    readonly property real range: Math.max(0, contentHeight - availableHeight)
    readonly property var focused: activeFocus ? Window.activeFocusItem : null
    property var revealed // it has the focus again when the user comes back to the window: nothing moves then
    property var lastFocused // a tab that is shown again is where it was left
    property var written // where the cursor was when it was last seen, and how much was seen around it

    function scrollTo(y: real) {
        const flickable = root.contentItem as Flickable
        const first = flickable.originY - flickable.topMargin
        const last = flickable.originY + flickable.contentHeight + flickable.bottomMargin - flickable.height
        const far = 2 * flickable.height // on a longer way nobody sees what lies between
        glide.stop()
        glide.goal = y
        glide.reveals = false
        glide.to = Math.max(first, Math.min(y, last))
        flickable.contentY = Math.max(glide.to - far, Math.min(flickable.contentY, glide.to + far))
        glide.start()
    }

    function rest() { glide.stop() }
    function scrollBy(distance: real) {
        scrollTo((glide.running ? glide.to : (contentItem as Flickable).contentY) + distance)
    }

    // A field that scrolls by itself is about to follow its cursor: it will be seen there, however far it went.
    function seenPart(): rect {
        const part = focused.cursorRectangle ?? Qt.rect(0, 0, focused.width, focused.height)
        let field = focused.parent
        while (field && !(field instanceof TandriScrollView)) field = field.parent
        if (!field || field === root) return part
        const top = focused.mapFromItem(field, 0, 0).y
        const last = top + Math.max(field.height, field.implicitHeight) - part.height
        return Qt.rect(part.x, Math.max(top, Math.min(part.y, last)), part.width, part.height)
    }

    // In a long text it is the cursor that must be seen. What is pressed with the mouse stays under it.
    function reveal(always = false) {
        if (availableHeight <= 0) return // a page opens at its top
        if (focused instanceof Loader) return // a text that was left gives it the focus
        const flickable = contentItem as Flickable
        let above = focused
        while (above && above !== flickable.contentItem) above = above.parent
        if (!above) return
        const part = seenPart()
        const place = flickable.contentItem.mapFromItem(focused, part)
        written = focused.cursorRectangle ? { y: place.y, height: flickable.height } : undefined
        if (focused.focusReason === Qt.MouseFocusReason && !always) return
        const around = focused.cursorRectangle ? 56 : 24 // a field has its label above it
        const margin = Math.min(around, (flickable.height - covered - coveredBelow - place.height) / 2)
        if (place.y < flickable.contentY + covered + margin)
            scrollTo(place.y - covered - margin)
        else if (place.y + place.height > flickable.contentY + flickable.height - coveredBelow - margin)
            scrollTo(Math.min(place.y - covered - margin, place.y + place.height + margin + coveredBelow - flickable.height))
        else if (glide.reveals)
            glide.stop() // what stood above it has gone meanwhile
        glide.reveals = glide.running
    }

    // Who gives the window another size while writing still sees the text, but who has scrolled away is left there.
    function keepWritten() {
        const below = written ? written.y - (contentItem as Flickable).contentY : 0
        if (!resized.running) resized.reveals = below >= 0 && below <= (written?.height ?? 0)
        resized.restart()
    }

    // A long list learns its height while it comes into view.
    function follow() {
        if (glide.running && glide.goal === Infinity)
            scrollTo(Infinity)
        else if (glide.running && glide.reveals)
            again.start()
        inside.start()
    }

    // Where much has gone, what is left is seen.
    function stayInside() {
        const flickable = contentItem as Flickable
        const last = flickable.originY + flickable.contentHeight + flickable.bottomMargin - flickable.height
        const top = flickable.originY - flickable.topMargin
        if (!flickable.moving && (glide.running ? glide.to : flickable.contentY) > Math.max(top, last) + 1)
            scrollBy(0)
    }

    function obey(event: var) {
        const page = (availableHeight - covered) * 0.9
        switch (event.key) {
        case Qt.Key_Up: scrollBy(-56); break
        case Qt.Key_Down: scrollBy(56); break
        case Qt.Key_PageUp: scrollBy(-page); break
        case Qt.Key_PageDown: scrollBy(page); break
        case Qt.Key_Home: scrollTo(-Infinity); break
        case Qt.Key_End: scrollTo(Infinity); break
        default: return
        }
        event.accepted = range > 0
    }

    implicitWidth: contentWidth + leftPadding + rightPadding
    implicitHeight: contentHeight + topPadding + bottomPadding
    contentWidth: availableWidth
    onFocusedChanged: {
        if (!Window.active || !visible || focused === revealed) return
        revealed = focused
        lastFocused = focused ?? lastFocused
        reveal()
    }
    onVisibleChanged: if (visible) revealed = lastFocused
    onContentHeightChanged: follow()
    onWidthChanged: keepWritten()
    onHeightChanged: keepWritten()
    onAvailableHeightChanged: stayInside() // it may show more now

    Keys.onPressed: event => obey(event)

    resources: [ // any child here would keep the scroll bar from following
        PageWheel {
            view: root
            page: root.contentItem
            onTurned: notches => root.scrollBy(72 * notches)
        },
        Connections {
            target: root.focused
            ignoreUnknownSignals: true
            function onCursorRectangleChanged() { root.width === resized.width ? again.start() : root.keepWritten() }
        },
        NumberAnimation {
            id: glide
            property real goal
            property bool reveals // it goes to the focused control
            target: root.contentItem
            property: "contentY"
            duration: Theme.duration
            easing.type: Easing.OutCubic
        },
        Timer {
            id: again
            interval: 0 // once the layout is done
            onTriggered: root.reveal()
        },
        Timer {
            id: resized
            property real width // that all is laid out for
            property bool reveals // the text that is being written
            interval: 100
            onTriggered: {
                width = root.width
                if (reveals && root.focused?.cursorRectangle) root.reveal(true)
            }
        },
        Timer {
            id: inside
            interval: 0
            onTriggered: root.stayInside()
        }
    ]

    T.ScrollBar.vertical: T.ScrollBar {
        id: bar
        parent: root
        z: 1
        x: root.width - width
        y: root.topPadding + root.corner / 2
        width: 11
        height: Math.max(0, root.availableHeight - root.corner)
        padding: 3
        minimumSize: Math.min(1, 32 / height)
        interactive: root.range > 0.5
        contentItem: Rectangle {
            visible: root.range > 0.5
            radius: 2.5
            color: Theme.palette.outline
            opacity: bar.pressed ? 0.9 : bar.hovered || bar.active ? 0.6 : 0.3
            Behavior on opacity { NumberAnimation { duration: Theme.duration } }
        }
    }
}
