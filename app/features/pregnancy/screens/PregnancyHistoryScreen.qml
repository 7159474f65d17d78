import QtQuick
import Tandri

TandriPage {
    id: root

    required property PregnancyHistoryScreenState screen

    title: qsTr("孕期记录")
    maxWidth: 680

    StageHero {
        eyebrow: qsTr("那些期待见面的日子")
        title: qsTr("孕期的每一页")
        subtitle: qsTr("胎动、产检和妈妈照护都在这里。")
        illustration: "assets/illustrations/tandri_memory_book.png"
        tint: Theme.palette.primarySoft
    }
    TandriSectionHeader {
        title: qsTr("回看孕期")
    }
    TandriGroup {
        TandriRow {
            leading: CareTile { asset: "assets/icons/baby/kick.png" }
            title: qsTr("胎动记录")
            subtitle: qsTr("历史与趋势")
            tappable: true
            onTap: root.screen.openRecords()
        }
        TandriRow {
            leading: CareTile { asset: "assets/icons/baby/stats.png" }
            title: qsTr("孕期成长")
            subtitle: qsTr("B超记录与生长趋势")
            tappable: true
            onTap: root.screen.openGrowth()
        }
        TandriRow {
            leading: CareTile { asset: "assets/icons/baby/note.png" }
            title: qsTr("孕期妈妈照护")
            subtitle: qsTr("饮食、补水、休息和心情记录")
            tappable: true
            onTap: root.screen.openMotherCare()
        }
    }
    TandriFootnote {
        text: qsTr("这里只打开孕期记录，不改变当前照护阶段。")
    }
}
