import QtQuick
import Tandri

// The newest exam.
TandriCompactHeader {
    id: root

    required property GrowthScreenState screen

    eyebrow: screen.eyebrow
    title: qsTr("胎儿生长概览")
    subtitle: screen.subtitle
    cardColor: Theme.palette.secondaryFaint
    footer: screen.age ? figures : null

    Column {
        id: figures
        visible: root.screen.age

        HeroStatRow {
            width: parent.width

            HeroStat {
                label: qsTr("孕周")
                value: root.screen.age
            }
            HeroStat {
                label: root.screen.weightEstimated ? qsTr("估算EFW") : "EFW"
                value: root.screen.weight
            }
            HeroStat {
                label: qsTr("百分位")
                value: root.screen.percentile
            }
        }
        TandriFootnote {
            width: parent.width
            visible: text
            leftPadding: 0
            rightPadding: 0
            text: root.screen.band
        }
    }
}
