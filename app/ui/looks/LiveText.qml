import QtQuick
import Tandri

// A text that a screen reader says as soon as it is shown, and again when it changes.
TandriText {
    Accessible.role: Accessible.Notification
    onTextChanged: Announcer.say(this)
    Component.onCompleted: Announcer.say(this)
}
