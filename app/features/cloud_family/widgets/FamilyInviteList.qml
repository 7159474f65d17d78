pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// Invitations that stand alike.
ColumnLayout {
    id: root

    required property CloudFamilyInvitesScreenState screen
    required property ListRows invites
    property alias title: header.title

    Layout.fillWidth: true
    visible: invites.count > 0
    spacing: 0

    TandriSectionHeader { id: header }
    LazyColumn {
        Layout.fillWidth: true
        model: root.invites
        delegate: FamilyInviteRecord {
            revocable: root.screen.revocable
            onRevoke: root.screen.revoke(row.id)
        }
    }
}
