import QtQuick
import Tandri

// The way to the help in an emergency. It stays when nothing else can be shown.
TandriGroup {
    id: root

    signal tap()

    TandriRow {
        leading: CareTile { asset: "assets/icons/baby/warning_soft.png" }
        title: qsTr("胎动比平时少或变弱？")
        subtitle: qsTr("查看联系医生提示")
        tappable: true
        onTap: root.tap()
    }
}
