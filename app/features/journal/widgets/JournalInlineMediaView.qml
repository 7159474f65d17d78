import QtQuick
import QtQuick.Layouts
import Tandri

// A photo or video within a text. It answers taps only when it is `tappable`.
Item {
    id: root

    required property journalAttachment media
    property bool tappable: false
    property real radius: 0
    property int joined: 0 // the sides without rounded corners

    signal clicked()

    Layout.fillWidth: true
    implicitWidth: 300
    implicitHeight: Math.min(300, width / media.ratio)
    Accessible.role: Accessible.Graphic
    Accessible.name: media.isVideo ? qsTr("成长视频") : qsTr("成长照片")
    Accessible.ignored: tappable

    CrispRectangle {
        anchors.fill: parent
        radius: root.radius
        joined: root.joined
        color: Theme.palette.primarySoft
        border.width: 0
    }
    JournalPhoto {
        anchors.fill: parent
        visible: !root.media.isVideo
        media: root.media
        copyWidth: 960
        radius: root.radius
        joined: root.joined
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
