import QtQuick
import QtQuick.Layouts
import Tandri

TandriPage {
    id: root

    required property MeScreenState screen

    title: qsTr("我的")

    TandriGroup {
        Layout.fillWidth: true

        TandriRow {
            width: parent.width
            title: qsTr("语言")
            leading: TandriIconTile { icon: "language" }
            trailing: LanguageSetting { compact: true }
        }
        TandriRow {
            width: parent.width
            title: qsTr("界面主题")
            subtitle: AppTheme.preference === "autoNight"
                ? qsTr("已开启夜间自动柔光（21:00 – 06:30 自动护眼）")
                : qsTr("深夜喂奶或数胎动可切换低眩光夜哺柔光")
            leading: TandriIconTile { icon: "nights_stay" }
            footer: TandriSegmentedButton {
                options: [
                    { value: "light", label: qsTr("晨光暖麻") },
                    { value: "night", label: qsTr("夜哺柔光") },
                    { value: "autoNight", label: qsTr("夜间自动") },
                    { value: "system", label: qsTr("跟随系统") }
                ]
                selected: AppTheme.preference
                onChosen: preference => {
                    if (!AppTheme.save(preference))
                        root.screen.snackBars.show(qsTr("设置未能保存，请重试"))
                }
            }
        }
    }
}
