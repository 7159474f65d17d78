import QtQuick
import QtQuick.Layouts
import Tandri

// Greets whoever is not signed in yet.
TandriSurface {
    id: root

    readonly property heroLook look: Theme.palette.hero(Theme.palette.primarySoft)

    Layout.fillWidth: true
    implicitHeight: 32 + Math.max(texts.height, art.height)
    raised: true
    radius: 26
    color: look.start
    endColor: look.end
    border.color: look.outline

    Column {
        id: texts
        x: 18
        width: root.width - art.width - 48
        anchors.verticalCenter: parent.verticalCenter
        spacing: 6

        TandriText {
            width: parent.width
            text: qsTr("欢迎回到岚栖")
            textStyle: TextStyle.TitleLarge
            weight: 800
            Accessible.role: Accessible.Heading
        }
        TandriText {
            width: parent.width
            text: qsTr("登录后，继续记录与查看你的小日常。")
            size: 13
            color: Theme.palette.textMuted
        }
    }
    TandriNightArt {
        id: art
        width: 84
        height: 84
        anchors.right: parent.right
        anchors.rightMargin: 18
        anchors.verticalCenter: parent.verticalCenter
        source: "qrc:/assets/illustrations/tandri_care_support.png"
    }
}
