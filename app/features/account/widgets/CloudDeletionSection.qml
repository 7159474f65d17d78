pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// What has become of the request to delete the account.
TandriGroup {
    padding: 16
    divided: false

    CloudDeletionProgress { id: progress }

    TandriText {
        width: parent.width
        text: progress.title
        textStyle: TextStyle.TitleMedium
        Accessible.role: Accessible.Heading
    }
    Repeater {
        model: progress.details
        TandriText {
            required property string modelData
            width: parent?.width ?? 0
            above: 8
            text: modelData
            size: 13
            lineFactor: 1.5
            color: Theme.palette.textMuted
        }
    }
    Flow {
        width: parent.width
        topPadding: 12
        spacing: 8
        visible: !progress.completed
        enabled: !progress.busy

        TandriOutlinedButton {
            icon.name: "refresh"
            text: qsTr("查询注销进度")
            onClicked: progress.check()
        }
        TandriTextButton {
            visible: !progress.answered
            icon.name: "replay"
            text: qsTr("重试原注销申请")
            onClicked: progress.retry()
        }
    }
}
