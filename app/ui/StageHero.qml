import QtQuick
import QtQuick.Layouts
import Tandri

// The card at the head of a home or overview page.
TandriSurface {
    id: root

    property string eyebrow
    property string title
    property string subtitle
    property string illustration // such as "assets/illustrations/tandri_pregnancy.png"
    property color tint: Theme.palette.secondarySoft // chooses between the rose, gold and green looks
    property Item stageSwitch // a StageSwitchChip
    property bool hasSettings: false
    property Item stats // a HeroStatRow

    signal settings()

    readonly property bool hasTopRow: stageSwitch !== null || hasSettings
    readonly property heroLook look: Theme.palette.hero(tint)

    implicitHeight: content.y + content.implicitHeight + 18
    raised: true
    radius: 26
    color: look.start
    endColor: look.end
    border.color: look.outline
    shadow.color: Theme.palette.heroShadow(tint)
    shadow.drop: 8
    shadow.blur: 24

    ColumnLayout {
        id: content
        x: 18
        y: root.hasTopRow ? 12 : 18
        width: root.width - 30
        spacing: 0

        RowLayout {
            Layout.bottomMargin: 6
            visible: root.hasTopRow
            spacing: 0

            Slot { item: root.stageSwitch }
            Item { Layout.fillWidth: true }
            TandriIconButton {
                visible: root.hasSettings
                minimumWidth: 40
                minimumHeight: 40
                radius: 20
                icon.name: "tune"
                iconSize: 19
                foreground: Theme.palette.textMuted
                color: Theme.palette.glass
                borderColor: Theme.palette.isNight ? Theme.palette.borderStrong : "transparent"
                tooltip: qsTr("设置与宝宝档案")
                onClicked: root.settings()
            }
        }
        RowLayout {
            spacing: 0

            ColumnLayout {
                Layout.fillWidth: true
                Layout.alignment: Qt.AlignBottom
                Layout.bottomMargin: 6
                spacing: 0

                TandriText {
                    Layout.fillWidth: true
                    text: root.eyebrow
                    size: 13
                    weight: 600
                    color: Theme.palette.textMuted
                }
                TandriText {
                    Layout.fillWidth: true
                    Layout.topMargin: 5
                    text: root.title
                    textStyle: TextStyle.HeadlineSmall
                    weight: 800
                    Accessible.role: Accessible.Heading
                }
                TandriText {
                    Layout.fillWidth: true
                    Layout.topMargin: 6
                    text: root.subtitle
                    size: 13
                    color: Theme.palette.textMuted
                }
            }
            TandriNightArt {
                readonly property real available: Math.min(content.width * 0.4, 154)

                Layout.alignment: Qt.AlignBottom
                Layout.preferredWidth: available
                Layout.preferredHeight: available / 1.2
                visible: content.width >= 230 * Theme.textFactor // large texts need its place
                source: "qrc:/" + root.illustration
            }
        }
        Slot {
            Layout.fillWidth: true
            Layout.topMargin: 14
            Layout.rightMargin: 4
            item: root.stats
            stretch: true
        }
    }
}
