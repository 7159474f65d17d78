import QtQuick
import QtQuick.Layouts
import Tandri

// The card at the head of a home or overview page.
TandriSurface {
    id: root

    Layout.fillWidth: true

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
        Item { // no layout: one whose parts depend on its own width leaves some where they were
            readonly property bool pictured: width >= 230 * Theme.textFactor // large texts need its place

            Layout.fillWidth: true
            implicitHeight: Math.max(texts.height + 6, pictured ? art.height : 0)

            Column {
                id: texts
                width: parent.width - (parent.pictured ? art.width : 0)
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 6

                TandriText {
                    width: parent.width
                    text: root.eyebrow
                    size: 13
                    weight: 600
                    color: Theme.palette.textMuted
                }
                TandriText {
                    width: parent.width
                    above: 5
                    text: root.title
                    textStyle: TextStyle.HeadlineSmall
                    weight: 800
                    Accessible.role: Accessible.Heading
                }
                TandriText {
                    width: parent.width
                    above: 6
                    text: root.subtitle
                    size: 13
                    color: Theme.palette.textMuted
                }
            }
            TandriNightArt {
                id: art
                width: Math.min(parent.width * 0.4, 154)
                height: width / 1.2
                anchors.right: parent.right
                anchors.bottom: parent.bottom
                visible: parent.pictured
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
