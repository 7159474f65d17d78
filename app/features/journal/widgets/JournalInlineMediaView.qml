pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A photo or video within a text. It answers taps only when it is `tappable`.
CrispRectangle {
    id: root

    required property journalAttachment media
    property bool tappable: false

    signal clicked()

    Layout.fillWidth: true
    implicitWidth: 300
    implicitHeight: Math.min(300, width / media.ratio)
    color: Theme.palette.primarySoft
    border.width: 0
    Accessible.role: Accessible.Graphic
    Accessible.name: media.isVideo ? qsTr("成长视频") : qsTr("成长照片")
    Accessible.ignored: tappable

    Repeater {
        model: root.media.isVideo ? 0 : 1

        JournalPhoto {
            anchors.fill: parent
            media: root.media
            copyWidth: 960
            radius: root.radius
            joined: root.joined
        }
    }
    ColumnLayout {
        anchors.centerIn: parent
        visible: root.media.isVideo
        spacing: 6

        TandriIcon {
            Layout.alignment: Qt.AlignHCenter
            name: "play_circle"
            filled: true
            size: 46
            color: Theme.palette.primary
        }
        TandriText {
            Layout.alignment: Qt.AlignHCenter
            text: AppText.fill(qsTr("视频 · {0} 秒"), [root.media.seconds])
            size: 13
            weight: 600
        }
    }
    TapArea {
        anchors.fill: parent
        visible: root.tappable
        radius: root.radius
        joined: root.joined
        ringInset: 3
        text: root.Accessible.name
        onClicked: root.clicked()
    }
}
