import QtQuick
import QtQuick.Layouts
import Tandri

OnboardingPage {
    id: root

    readonly property bool parenting: screen.parenting
    readonly property color accent: parenting ? Theme.palette.secondary : Theme.palette.primary
    readonly property color soft: parenting ? Theme.palette.secondarySoft : Theme.palette.primarySoft

    bottomBar: TandriSaveBar {
        label: qsTr("开始使用")
        icon: "arrow_forward"
        message: root.screen.error
        onSave: root.screen.finish(false)
    }

    TandriIconButton {
        Layout.leftMargin: -10
        icon.name: "arrow_back"
        tooltip: qsTr("返回")
        onClicked: root.screen.back()
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 8
        text: qsTr("第 2 步，共 2 步")
        size: 12.5
        weight: 600
        font.letterSpacing: 0.4
        color: Theme.palette.primary
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 8
        text: root.parenting ? qsTr("认识一下宝宝") : qsTr("和宝宝打个招呼")
        textStyle: TextStyle.HeadlineMedium
        Accessible.role: Accessible.Heading
    }
    TandriText {
        Layout.fillWidth: true
        Layout.topMargin: 6
        text: root.parenting ? qsTr("填写出生日期后，会按月龄整理记录。") : qsTr("填写预产期后，今天页会显示孕周和倒计时。")
        color: Theme.palette.textMuted
    }

    TandriSurface {
        Layout.fillWidth: true
        Layout.topMargin: 18
        implicitHeight: panel.height + 36
        radius: 28
        color: Theme.palette.isNight ? Theme.palette.card : root.soft
        border.color: Theme.palette.isNight ? Theme.palette.borderStrong : Qt.alpha(root.accent, 42 / 255)

        Column {
            id: panel
            x: 18
            y: 18
            width: parent.width - 36
            spacing: 16

            TandriNightArt {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 144
                height: 120
                source: root.parenting ? "qrc:/assets/illustrations/tandri_postpartum.png"
                                       : "qrc:/assets/illustrations/tandri_pregnancy.png"
            }
            TandriGroup {
                width: parent.width
                dividerIndent: 16

                Item {
                    width: parent.width
                    implicitHeight: name.height + 28
                    TandriTextField {
                        id: name
                        x: 16
                        y: 14
                        width: parent.width - 32
                        label: qsTr("宝宝小名（可选）")
                        hint: root.parenting ? qsTr("宝宝的小名") : qsTr("比如：豆豆")
                        text: root.screen.name
                        maxLength: 12
                        counted: false
                        onChanged: text => root.screen.name = text
                    }
                }
                TandriRow {
                    leading: TandriIconTile {
                        icon: root.parenting ? "cake" : "event_available"
                        tint: root.soft
                        foreground: root.accent
                    }
                    title: root.parenting ? qsTr("宝宝出生日期") : qsTr("预产期")
                    subtitle: root.screen.date || qsTr("未设置")
                    trailing: TandriText {
                        text: root.screen.date ? qsTr("修改") : qsTr("设置")
                        weight: 600
                        color: root.accent
                    }
                    tappable: true
                    onTap: root.screen.pickDate()
                }
            }
        }
    }
    TandriFootnote {
        text: qsTr("都可以先跳过，之后在「设置与宝宝档案」里补充。")
    }
    TandriTextButton {
        Layout.topMargin: 10
        text: qsTr("先跳过资料，开始使用")
        onClicked: root.screen.finish(true)
    }
    TandriFootnote {
        text: qsTr("跳过时保留已有档案，本次新填写的资料不会保存。")
    }
    TandriTextButton {
        Layout.topMargin: 6
        visible: root.screen.error
        text: qsTr("重新开始引导")
        onClicked: root.screen.restart()
    }
}
