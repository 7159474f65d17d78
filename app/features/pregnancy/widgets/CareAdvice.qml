import QtQuick
import QtQuick.Layouts
import Tandri

// What helps when ten kicks take long. It must not push the kick button from under the finger: its place is
// kept free from the start, as far as the window has room; the page scrolls by what was missing.
Item {
    id: root

    required property CountingScreenState screen
    required property Flickable page
    property real room: 0 // what the page can spare

    readonly property bool given: screen.asksForCare
    readonly property real needed: 12 + Math.ceil(Math.max(soon.implicitHeight, late.implicitHeight))
    property bool placed: false // for good: that it goes must not move the button either

    Layout.fillWidth: true
    implicitHeight: !screen.ten ? 0 : placed ? needed : Math.max(0, Math.min(needed, Math.floor(room)))
    onGivenChanged: {
        const missing = needed - implicitHeight
        placed = true
        page.contentY += missing
    }

    component Advice: TandriGroup {
        id: group

        required property CountingScreenState screen
        property alias asset: icon.asset
        property alias title: row.title
        property alias subtitle: row.subtitle

        y: 12
        width: parent?.width ?? 0

        TandriRow {
            id: row
            leading: BabyAssetIcon {
                id: icon
                size: 30
                semanticLabel: qsTr("安全提示")
            }
            tappable: true
            onTap: group.screen.openMovementAlert()
        }
    }

    Advice {
        id: soon
        screen: root.screen
        visible: root.given && !root.screen.pastTwoHours
        asset: "assets/icons/baby/medical_tip.png"
        title: qsTr("已观察一段时间")
        subtitle: qsTr("如果这次明显少于平时，可以先换个安静姿势继续感受")
    }
    Advice {
        id: late
        screen: root.screen
        visible: root.given && root.screen.pastTwoHours
        tint: Theme.palette.alertSoft
        asset: "assets/icons/baby/warning_soft.png"
        title: root.screen.careTitle
        subtitle: qsTr("如果比平时少、弱或你觉得不对，请联系医生/产科")
    }
}
