import QtQuick
import QtQuick.Layouts
import Tandri

// A titled block of fields in one card or, without `card`, of rows with hairlines between them.
Column {
    id: root

    Layout.fillWidth: true

    property alias title: header.title
    property alias topPadding: header.topPadding
    property bool card: true
    property alias dividerIndent: group.dividerIndent
    default property alias content: group.rows

    TandriSectionHeader {
        id: header
        width: parent.width
        topPadding: 22
    }
    TandriGroup {
        id: group
        width: parent.width
        divided: !root.card
        padding: root.card ? 16 : 0
        bottomPadding: root.card ? 4 : 0
    }
}
