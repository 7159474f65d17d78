pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// A CommunityPhoto with what there is to say until it is seen.
CommunityPhoto {
    id: root

    property bool overPreview: false // then it says nothing while it loads
    property int tries // another one: it is read again if that has failed

    signal again()

    onTriesChanged: if (status === CommunityPhoto.Failed) retry()

    Repeater { // most need none
        model: root.status === CommunityPhoto.Ready || !root.wanted ? 0 : 1

        CommunityMediaNotice {
            anchors.fill: parent
            roomy: !(busy && root.overPreview) && width >= 160 && height >= 130
            busy: root.status === CommunityPhoto.Loading
            icon: busy ? "photo" : "broken_image"
            message: busy ? qsTr("正在读取照片")
                : root.status === CommunityPhoto.Failed ? qsTr("照片暂时无法读取，请重试。") : qsTr("照片未能显示，请重新读取。")
            canRetry: !busy
            onRetry: {
                root.retry()
                root.again()
            }
        }
    }
}
