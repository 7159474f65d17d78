import QtQuick
import Tandri

// One step of the onboarding. The steps fade into each other.
TandriPage {
    required property StageOnboardingScreenState screen
    required property bool shown

    width: parent.width
    height: parent.height
    y: (1 - opacity) * 0.03 * height
    opacity: shown ? 1 : 0
    visible: opacity > 0
    enabled: shown
    focus: shown
    titleBar: false
    maxWidth: 560

    Behavior on opacity { NumberAnimation { duration: Theme.duration * 1.3; easing.type: Easing.OutCubic } }
}
