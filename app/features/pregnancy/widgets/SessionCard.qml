import QtQuick
import Tandri

// One of today's sessions. It shows whether it came to its goal.
TandriRow {
    id: root

    required property var session // { title, details, kicks, reached }

    title: session.title
    subtitle: session.details
    leading: CrispRectangle {
        implicitWidth: 38
        implicitHeight: 38
        radius: 19
        color: root.session.reached ? Theme.palette.secondarySoft : Theme.palette.primarySoft

        TandriIcon {
            anchors.centerIn: parent
            visible: root.session.reached
            name: "check"
            size: 20
        }
        TandriText {
            anchors.centerIn: parent
            visible: !root.session.reached
            text: root.session.kicks
            size: 15
            weight: 800
            color: Theme.palette.primary
            Accessible.ignored: true
        }
    }
    trailing: TandriText {
        visible: root.session.reached
        text: root.session.reached ? qsTr("完成目标") : ""
        size: 12
        weight: 600
        horizontalAlignment: Text.AlignRight
        color: Theme.palette.secondary
    }
}
