import QtQuick
import Tandri

CloudPage {
    id: root

    required property CloudPreferencesScreenState screen

    locked: screen.locked

    TandriPage {
        anchors.fill: parent
        title: qsTr("档案与照护设置同步")
        loads: root.screen
        loadError: qsTr("暂时无法读取设置")

        TandriCompactHeader {
            readonly property Item figures: HeroStatRow {
                HeroStat {
                    label: qsTr("有差异")
                    value: AppText.fill(qsTr("{0} 项"), [root.screen.different])
                }
                HeroStat {
                    label: qsTr("全部设置")
                    value: AppText.fill(qsTr("{0} 项"), [root.screen.all])
                }
            }
            eyebrow: qsTr("档案与照护设置同步")
            title: root.screen.choosing ? qsTr("核对两份设置") : root.screen.missing ? qsTr("需要核对") : qsTr("设置已整理好")
            cardColor: Theme.palette.secondarySoft
            footer: root.screen.choosing ? figures : null
        }
        CloudPreferencesStatus {
            visible: !root.screen.choosing
            missing: root.screen.missing
        }
        CloudPreferencesComparison {
            visible: root.screen.choosing
            screen: root.screen
        }
    }
}
