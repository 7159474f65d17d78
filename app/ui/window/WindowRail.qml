import QtQuick
import Tandri

// The program's places in the strip of a system bar, with the brand and the switch between day and night.
Item {
    id: root

    readonly property TandriWindowNavigation owner: TandriDisplayScope.navigation.owner as TandriWindowNavigation
    readonly property bool onLeft: TandriDisplayScope.edge === TandriDisplayScope.Left
    readonly property real from: {
        const left = onLeft ? 0 : TandriDisplayScope.windowSize.width - width
        const cutouts = (TandriDisplayScope.report?.features ?? []).filter(f => f.type === "cutout" && f.bounds.right > left
            && f.bounds.left < left + width && f.bounds.bottom > 0 && f.bounds.top < height)
        return Math.max(TandriDisplayScope.padding.top, ...cutouts.map(f => f.bounds.bottom)) + 8
    }

    visible: owner !== null

    Rectangle {
        id: surface
        y: root.from
        width: parent.width
        height: parent.height - y - TandriDisplayScope.padding.bottom - 8
        color: Theme.palette.sidebar
        Behavior on color { ColorAnimation { duration: Theme.duration } }

        Rectangle {
            x: root.onLeft ? parent.width - 1 : 0
            width: 1
            height: parent.height
            color: Theme.palette.border
        }
        TandriScrollView {
            anchors.fill: parent

            Item {
                width: surface.width
                implicitHeight: Math.max(surface.height, head.height + rail.implicitHeight)

                Column {
                    id: head
                    width: parent.width
                    visible: surface.height >= 430
                    height: visible ? implicitHeight : 0
                    topPadding: 6
                    bottomPadding: 8
                    spacing: 10

                    TandriSurface {
                        objectName: "rail-mark"
                        width: 40
                        height: 40
                        radius: 13
                        anchors.horizontalCenter: parent.horizontalCenter
                        CrispImage {
                            anchors.fill: parent
                            anchors.margins: 5
                            source: "qrc:/assets/brand/tandri_mark.png"
                        }
                    }
                    TapArea {
                        objectName: "rail-theme-toggle"
                        width: 38
                        height: 38
                        radius: 13
                        anchors.horizontalCenter: parent.horizontalCenter
                        color: Theme.palette.muted
                        borderColor: Theme.palette.border
                        text: Theme.palette.isNight ? qsTr("晨光暖麻") : qsTr("夜哺柔光")
                        onClicked: AppTheme.toggleNightCare()
                        TandriIcon {
                            anchors.centerIn: parent
                            name: Theme.palette.isNight ? "brightness_7" : "nights_stay"
                            size: 18
                            color: Theme.palette.textMuted
                        }
                    }
                }
                TandriNavigationRail {
                    id: rail
                    width: parent.width
                    anchors.bottom: parent.bottom
                    destinations: root.owner?.destinations ?? []
                    selectedIndex: root.owner?.selectedIndex ?? 0
                    labelled: false
                    onChosen: index => root.owner.chosen(index)
                }
            }
        }
    }
}
