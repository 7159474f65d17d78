import QtQuick
import QtQuick.Layouts
import Tandri

// A row with a control that a tap anywhere on it works.
TapArea {
    id: root

    property string title
    property string subtitle
    property Item control
    property Item leading // a view before the texts, where the control stands at the end
    property bool controlAtEnd: false
    property bool controlCentred: false // else it stands level with the first line
    property real contentPadding: 16 // at the sides

    property real gap: 8
    property int titleWeight: 500
    property int titleMaxLines: 0 // 0: as many as it needs
    property bool struck: false // its title is crossed out
    property bool explains: false // the subtitle says why it is disabled, so it stays readable
    property real subtitleSize: 14
    property real subtitleGap: 0

    text: title
    horizontalPadding: contentPadding
    verticalPadding: 12
    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    background: Item {} // the control shows the focus
    onDoubleClicked: {} // works once: the second click would take it back

    Accessible.description: subtitle

    contentItem: RowLayout {
        layoutDirection: root.controlAtEnd ? Qt.RightToLeft : Qt.LeftToRight
        spacing: root.gap

        Slot {
            Layout.alignment: root.controlCentred ? Qt.AlignVCenter : Qt.AlignTop
            item: root.control
        }
        ColumnLayout {
            Layout.fillWidth: true
            Layout.alignment: root.controlCentred ? Qt.AlignVCenter : Qt.AlignTop
            spacing: root.subtitleGap

            TandriText {
                Layout.fillWidth: true
                Layout.topMargin: Math.max(0, (28 - lineHeight) / 2)
                Layout.bottomMargin: root.subtitle ? 0 : Layout.topMargin
                opacity: root.enabled ? 1 : 0.5
                text: root.title
                weight: root.titleWeight
                maximumLineCount: root.titleMaxLines || 1000
                font.strikeout: root.struck
                Accessible.ignored: true
            }
            TandriText {
                Layout.fillWidth: true
                visible: text
                opacity: root.enabled || root.explains ? 1 : 0.5
                text: root.subtitle
                size: root.subtitleSize
                color: Theme.palette.textMuted
                Accessible.ignored: true
            }
        }
        Slot {
            Layout.alignment: Qt.AlignVCenter
            item: root.leading
        }
    }
}
