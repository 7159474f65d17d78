import QtQuick
import QtQuick.Layouts
import Tandri

// Where the next exam is entered.
Column {
    id: root

    required property GrowthForm form

    signal save()

    component Pair: GridLayout {
        readonly property real widest: Math.max(...Array.from(children).map(field => (field as GrowthField)?.fullWidth ?? 0))

        width: parent?.width ?? 0
        columns: width >= Math.max(260 * Theme.textFactor, 2 * widest + columnSpacing) ? 2 : 1
        columnSpacing: 12
        rowSpacing: 14
    }

    TandriFormSection {
        width: parent.width
        topPadding: 4
        card: false
        title: qsTr("记录一次产检")

        TandriRow {
            leading: TandriIconTile { icon: "calendar_month" }
            title: qsTr("检查日期")
            subtitle: root.form.examDate
            trailing: TandriTextButton {
                text: qsTr("修改")
                onClicked: root.form.pickExamDate()
            }
            tappable: true
            onTap: root.form.pickExamDate()
        }
        Item {
            width: parent.width
            implicitHeight: age.height + 28

            Pair {
                id: age
                x: 16
                y: 12
                width: parent.width - 32

                GrowthField {
                    form: root.form
                    name: "weeks"
                    digitsOnly: true
                    label: qsTr("孕周")
                    hint: "28"
                    suffix: qsTr("周")
                }
                GrowthField {
                    form: root.form
                    name: "days"
                    digitsOnly: true
                    label: qsTr("天数")
                    hint: "0"
                    suffix: qsTr("天")
                }
            }
        }
    }
    TandriFormSection {
        width: parent.width
        title: qsTr("超声测量")

        Column {
            width: parent.width
            spacing: 14
            bottomPadding: 12

            Pair {
                GrowthField {
                    form: root.form
                    name: "bpd"
                    label: "BPD"
                    hint: qsTr("双顶径")
                    suffix: "mm"
                }
                GrowthField {
                    form: root.form
                    name: "hc"
                    label: "HC"
                    hint: qsTr("头围")
                    suffix: "mm"
                }
            }
            Pair {
                GrowthField {
                    form: root.form
                    name: "ac"
                    label: "AC"
                    hint: qsTr("腹围")
                    suffix: "mm"
                }
                GrowthField {
                    form: root.form
                    name: "fl"
                    label: "FL"
                    hint: qsTr("股骨长")
                    suffix: "mm"
                }
            }
            GrowthField {
                width: parent.width
                form: root.form
                name: "efw"
                label: "EFW"
                hint: qsTr("胎儿估重，可留空自动估算")
                suffix: "g"
            }
            GrowthEstimate {
                width: Math.min(implicitWidth, parent.width)
                visible: text
                text: root.form.estimate
            }
            TandriTextField {
                width: parent.width
                label: qsTr("备注")
                hint: qsTr("例如 医生建议复查、报告备注等")
                maxLines: 3
                text: root.form.note
                onChanged: text => root.form.note = text
            }
        }
    }
    Item {
        width: parent.width
        implicitHeight: button.height + 16

        TandriFilledButton {
            id: button
            y: 16
            width: parent.width
            minimumHeight: 48
            icon.name: "check"
            text: qsTr("保存生长记录")
            onClicked: root.save()
        }
    }
}
