import QtQuick
import Tandri

TandriPage {
    id: root

    required property ParentingTodayScreenState screen

    titleBar: false
    maxWidth: 1240
    loads: root.screen
    loadError: qsTr("暂时无法读取育儿记录")

    StageHero {
        eyebrow: qsTr("今天")
        title: qsTr("相伴成长的小日常")
        subtitle: qsTr("宝宝今天的喂养和睡眠，会出现在这里。")
        illustration: "assets/illustrations/tandri_baby_growth.png"
        tint: Theme.palette.secondarySoft
        stageSwitch: StageSwitchChip {}
    }

    TandriSectionHeader { title: qsTr("最近记录") }
    ParentingEventGroup {
        screen: root.screen
        events: root.screen.latest
        emptyText: qsTr("还没有记录，从上方记一笔开始。")
    }
    TandriSectionHeader { title: qsTr("妈妈与安全") }
    TandriGroup {
        ParentingSafetyRow { screen: root.screen }
    }
}
