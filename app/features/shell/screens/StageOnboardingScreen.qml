import QtQuick
import Tandri

FocusScope {
    id: root

    required property StageOnboardingScreenState screen

    BackHandler {
        enabled: root.screen.chosen
        onBackRequested: root.screen.back()
    }
    StageChoicePage {
        screen: root.screen
        shown: !root.screen.chosen
    }
    StageDetailsPage {
        screen: root.screen
        shown: root.screen.chosen
    }
}
