import QtQuick
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Widgets

// Who was invited, and what became of it.
AdminTableSection {
    id: section

    list: AdminInvitationsModel { id: invitations }
    columns: [
        TableColumn {
            title: Texts.adminClientName
            role: "name"
            noteRole: "email"
            share: 1.8
        },
        TableColumn {
            title: Texts.adminColStatus
            cell: AppBadge {
                text: row.state
                tone: row.accepted ? AppBadge.Success : row.pending ? AppBadge.Warning : AppBadge.Neutral
            }
        },
        TableColumn {
            title: Texts.adminColExpires
            role: "expires"
            share: 1.2
        }
    ]
    actions: AnchoredMenuButton {
        text: Texts.adminColActions
        visible: !row.accepted
        entries: [
            { value: "reinvite", text: Texts.adminReinvite, icon: "paper-plane-tilt" },
            { value: "revoke", text: Texts.adminRevoke, icon: "x-circle", danger: true, enabled: row.pending }
        ]
        onSelected: value => {
            if (value === "reinvite")
                invitations.reinvite(row.rowId);
            else
                invitations.revoke(row.rowId, row.email);
        }
    }

    InviteUserButton {
    }
}
