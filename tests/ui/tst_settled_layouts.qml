import QtQuick
import QtQuick.Layouts
import QtTest
import Tandri

Item {
    width: 400
    height: 400

    SettledLayouts {}
    ColumnLayout {
        id: column
        width: 300

        Repeater {
            id: rows
            model: 8
            Rectangle { Layout.fillWidth: true; implicitHeight: 10 }
        }
    }
    TestCase {
        name: "SettledLayouts"
        when: windowShown

        function test_aRowGoesAndTheWidthChangesBeforeTheNextFrame() {
            waitForRendering(column)
            rows.model = 3
            wait(0) // the others are deleted
            column.width = 200
            compare(rows.itemAt(2).width, 200)
        }
    }
}
