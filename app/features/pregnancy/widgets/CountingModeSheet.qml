import QtQuick
import QtQuick.Layouts
import Tandri

TandriSheet {
    id: root

    required property CountingModeSheetState screen

    hasHandle: true
    Accessible.name: qsTr("选择计数方式")

    ColumnLayout {
        spacing: 0

        TandriText {
            Layout.fillWidth: true
            Layout.margins: 16
            horizontalAlignment: Text.AlignHCenter
            text: qsTr("选择计数方式")
            textStyle: TextStyle.TitleMedium
            Accessible.role: Accessible.Heading
        }
        ModeCard {
            asset: "assets/icons/baby/mode_ten.png"
            title: qsTr("数10次法")
            description: qsTr("计时感受到 10 次胎动，建议在 2 小时内完成")
            badge: qsTr("医学推荐")
            onTap: root.screen.close("ten")
        }
        ModeCard {
            Layout.bottomMargin: 20
            asset: "assets/icons/baby/mode_twelve.png"
            title: qsTr("12小时计数法")
            description: qsTr("12小时内累计胎动次数，帮助你了解宝宝自己的节奏")
            badge: qsTr("全天追踪")
            onTap: root.screen.close("twelve")
        }
    }

    component ModeCard: TandriSurface {
        id: card

        property string asset
        property string title
        property string description
        property string badge

        signal tap()

        Layout.fillWidth: true
        Layout.leftMargin: 20
        Layout.rightMargin: 20
        Layout.topMargin: 12
        implicitHeight: row.implicitHeight + 32
        color: Theme.palette.muted

        TapArea {
            anchors.fill: parent
            radius: card.radius
            text: card.title
            Accessible.description: card.badge + " " + card.description
            onClicked: card.tap()
        }
        RowLayout {
            id: row
            x: 16
            y: 16
            width: parent.width - 28
            spacing: 14

            BabyAssetIcon {
                asset: card.asset
                size: 40
            }
            ColumnLayout {
                Layout.fillWidth: true
                spacing: 3

                TandriText {
                    Layout.fillWidth: true
                    text: card.title
                    size: 16
                    weight: 700
                    Accessible.ignored: true
                }
                TandriText {
                    Layout.fillWidth: true
                    text: card.description
                    size: 12.5
                    color: Theme.palette.textMuted
                    Accessible.ignored: true
                }
                TandriText {
                    Layout.fillWidth: true
                    text: card.badge
                    size: 12
                    weight: 700
                    color: Theme.palette.secondary
                    Accessible.ignored: true
                }
            }
            TandriIcon {
                name: "arrow_forward"
                size: 20
                color: Theme.palette.textMuted
            }
        }
    }
}
