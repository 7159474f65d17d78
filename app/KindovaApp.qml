import QtQuick
import Tandri

// The top of every screen.
TandriFoldFrame {
    id: root

    SettledLayouts {}
    Binding {
        target: TandriDisplayScope
        property: "windowSize"
        value: Qt.size(root.width, root.height)
    }
    SteadyClicks {}
    TextPresses {}
    TandriKeyboardFrame {
        anchors.fill: parent

        AppWindowFrame {
            anchors.fill: parent

            CloudLifecycleBoundary {
                anchors.fill: parent

                RouteStack {
                    anchors.fill: parent
                    focus: true
                }
            }
        }
    }
}
