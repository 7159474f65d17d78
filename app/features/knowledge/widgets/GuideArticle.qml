pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// What a guide has to say.
ColumnLayout {
    id: root

    required property var guide

    spacing: 0

    TandriGroup {
        padding: 16
        divided: false
        tint: Theme.palette.tertiaryFaint

        Flow {
            width: parent.width
            spacing: 8

            TandriChip {
                width: Math.min(implicitWidth, parent.width)
                text: root.guide.label ?? ""
                color: Theme.palette.tertiarySoft
                foreground: Theme.palette.tertiary
            }
            TandriChip {
                width: Math.min(implicitWidth, parent.width)
                visible: text
                text: root.guide.sizeAnalogy ?? ""
            }
        }
        TandriText {
            width: parent.width
            above: 10
            text: root.guide.title ?? ""
            textStyle: TextStyle.TitleLarge
            Accessible.role: Accessible.Heading
        }
        TandriText {
            width: parent.width
            above: 6
            text: root.guide.summary ?? ""
            lineFactor: 1.6
        }
    }

    TandriSectionHeader {
        visible: changes.texts.length > 0
        title: root.guide.changesTitle ?? ""
    }
    TandriGroup {
        id: changes
        visible: texts.length > 0
        padding: 16
        divided: false

        readonly property var texts: root.guide.changes ?? []

        BulletList {
            width: parent.width
            texts: changes.texts
        }
    }

    TandriSectionHeader {
        visible: points.list.length > 0
        title: qsTr("科学照护与实操要点")
    }
    TandriGroup {
        id: points
        visible: list.length > 0
        dividerIndent: 16

        readonly property var list: root.guide.points ?? []

        Repeater {
            model: points.list.length

            Column {
                id: point
                required property int index
                readonly property var row: points.list[index] ?? { category: "", title: "", body: "" }

                width: parent?.width ?? 0
                leftPadding: 16
                rightPadding: 16
                topPadding: 14
                bottomPadding: 14
                spacing: 6

                TandriChip {
                    width: Math.min(implicitWidth, parent.width - 32)
                    text: point.row.category
                }
                TandriText {
                    width: parent.width - 32
                    visible: text
                    text: point.row.title
                    size: 15
                    weight: 700
                }
                TandriText {
                    width: parent.width - 32
                    visible: text
                    text: point.row.body
                    lineFactor: 1.6
                    color: Theme.palette.textMuted
                }
            }
        }
    }
}
