pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// A titled list of signs that call for help.
ColumnLayout {
    id: root

    required property string title
    required property string icon
    required property var items // texts

    spacing: 0

    TandriSectionHeader {
        title: root.title
        trailing: TandriIcon {
            name: root.icon
            size: 18
            color: Theme.palette.alert
        }
    }
    TandriGroup {
        dividerIndent: 54

        Repeater {
            model: root.items.length

            TandriRow {
                required property int index
                title: root.items[index] ?? ""
                titleSize: 14
                titleWeight: 500
                leading: CrispRectangle {
                    implicitWidth: 26
                    implicitHeight: 26
                    radius: 13
                    color: Theme.palette.alertSoft

                    TandriText {
                        anchors.centerIn: parent
                        text: "!"
                        size: 15
                        weight: 800
                        color: Theme.palette.alert
                        Accessible.ignored: true
                    }
                }
            }
        }
    }
}
