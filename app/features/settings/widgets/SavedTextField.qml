import QtQuick
import Tandri

// A field whose text is stored with every change. What the disk has refused is tried again when the user is
// done with it.
TandriTextField {
    signal done

    onSubmitted: focus = false
    onActiveFocusChanged: if (!activeFocus) done()
}
