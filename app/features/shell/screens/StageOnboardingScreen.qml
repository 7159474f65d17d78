import QtQuick
import QtQuick.Layouts
import Tandri

FocusScope {
    id: root

    required property StageOnboardingScreenState screen

    UnsavedChangesGuard { dirty: root.screen.begun } // before the handler of the way back, which comes first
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
        shown: root.screen.chosen && !root.screen.failed
    }
    OnboardingPage {
        screen: root.screen
        shown: root.screen.chosen && root.screen.failed

        TandriIconButton {
            Layout.leftMargin: -10
            icon.name: "arrow_back"
            tooltip: qsTr("返回")
            onClicked: root.screen.back()
        }
        UnreadProfile { onRetry: root.screen.load() }
    }
}
