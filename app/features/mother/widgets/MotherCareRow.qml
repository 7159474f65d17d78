import QtQuick
import Tandri

// Leads from a home to the mother's own records.
TandriRow {
    required property int count // of today's

    leading: CareTile { asset: "assets/icons/baby/note.png" }
    title: qsTr("孕妈妈食谱与照护")
    subtitle: count === 0 ? qsTr("饮食、补水、休息和心情记录")
        : AppText.fill(qsTr("今日已记录 {0} 项 · 饮食、补水、休息与心情"), [count])
    tappable: true
}
