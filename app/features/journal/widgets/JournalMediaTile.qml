pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A photo or video as a small square. It answers taps only when it is `tappable`.
CrispRectangle {
    id: root

    required property journalAttachment media
    property bool tappable: false

    signal clicked()

    implicitWidth: 80
    implicitHeight: width
    radius: 8
    color: Theme.palette.primarySoft
    border.width: 0
    Accessible.role: Accessible.Graphic
    Accessible.name: media.isVideo ? qsTr("成长视频") : qsTr("成长照片")
    Accessible.ignored: tappable

    Repeater { // a long list makes only what it shows
        model: root.media.isVideo ? 0 : 1

        JournalPhoto {
            anchors.fill: parent
            media: root.media
            copyWidth: 640
            radius: root.radius
        }
    }
    Repeater {
        model: root.media.isVideo ? 1 : 0

        ColumnLayout {
            anchors.centerIn: parent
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
    }
    Repeater {
        model: root.tappable ? 1 : 0

        TapArea {
            anchors.fill: parent
            radius: root.radius
            text: root.Accessible.name
            onClicked: root.clicked()
        }
    }
}
