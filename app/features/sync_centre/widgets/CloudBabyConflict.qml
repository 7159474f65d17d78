import QtQuick
import QtQuick.Layouts
import Tandri

// A change of a baby's profile beside what the service has by now.
Column {
    id: root

    required property CloudBabyProfileScreenState screen
    readonly property var cloudProfile: screen.cloudProfile

    Layout.fillWidth: true
    spacing: 8

    TandriSectionHeader {
        width: parent.width
        bottomPadding: 2
        title: qsTr("本机待提交")
    }
    CloudBabyFields {
        width: parent.width
        tint: Theme.palette.primarySoft
        profile: root.screen.profile
    }
    TandriTextButton {
        width: Math.min(implicitWidth, parent.width)
        enabled: !root.screen.busy
        icon.name: "refresh"
        text: qsTr("读取云端档案")
        onClicked: root.screen.readCloudProfile()
    }
    Column {
        width: parent.width
        visible: root.cloudProfile.name !== undefined
        spacing: 8

        TandriSectionHeader {
            width: parent.width
            topPadding: 8
            bottomPadding: 2
            title: qsTr("云端当前版本")
        }
        CloudBabyFields {
            width: parent.width
            tint: Theme.palette.secondarySoft
            profile: root.cloudProfile
        }
        TandriOutlinedButton {
            width: Math.min(implicitWidth, parent.width)
            enabled: !root.screen.busy && !root.screen.recovering
            icon.name: "cloud_download"
            text: qsTr("采用云端这份")
            onClicked: root.screen.resolve(false)
        }
        TandriOutlinedButton {
            width: Math.min(implicitWidth, parent.width)
            enabled: root.screen.writable
            icon.name: "upload"
            text: qsTr("提交本机这份")
            onClicked: root.screen.resolve(true)
        }
    }
}
