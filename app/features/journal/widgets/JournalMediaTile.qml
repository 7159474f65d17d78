import QtQuick
import QtQuick.Layouts
import Tandri

// A photo or video as a small square. It answers taps only when it is `tappable`.
Item {
    id: root

    required property journalAttachment media
    property bool tappable: false

    signal clicked()

    implicitWidth: 80
    implicitHeight: width
    Accessible.role: Accessible.Graphic
    Accessible.name: media.isVideo ? qsTr("成长视频") : qsTr("成长照片")
    Accessible.ignored: tappable

    CrispRectangle {
        anchors.fill: parent
        radius: 8
        color: Theme.palette.primarySoft
        border.width: 0
    }
    JournalPhoto {
        anchors.fill: parent
        visible: !root.media.isVideo
        media: root.media
        copyWidth: 640
        radius: 8
    }
    ColumnLayout {
        anchors.centerIn: parent
        visible: root.media.isVideo
        spacing: 2

        TandriIcon {
            Layout.alignment: Qt.AlignHCenter
            name: "play_circle"
            size: 36
            color: Theme.palette.primary
        }
        TandriText {
            Layout.alignment: Qt.AlignHCenter
            text: AppText.fill(qsTr("{0} 秒"), [root.media.seconds])
            size: 12
        }
    }
    TapArea {
        anchors.fill: parent
        visible: root.tappable
        radius: 8
        text: root.Accessible.name
        onClicked: root.clicked()
    }
}
