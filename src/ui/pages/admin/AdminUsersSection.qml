import QtQuick
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Widgets

// Everybody with an account: what they may do, and whether they may sign in.
AdminTableSection {
    id: section

    // The service is asked for those that are searched for.
    property alias searchesService: users.searchesService

    list: AdminUsersModel { id: users }
    columns: [
        TableColumn {
            title: Texts.adminClientName
            role: "name"
            noteRole: "email"
            share: 1.8
        },
        TableColumn {
            title: Texts.adminColRole
            role: "role"
        },
        TableColumn {
            title: Texts.adminColStatus
            cell: AppBadge {
                text: row.state
                tone: row.active ? AppBadge.Success : AppBadge.Danger
            }
        }
    ]
    actions: AnchoredMenuButton {
        text: Texts.adminColActions
        visible: !row.fixed
        entries: [
            row.isAdmin ? { value: "user", text: Texts.adminDemoteToUser, icon: "user-minus" }
                        : { value: "admin", text: Texts.adminPromoteToAdmin, icon: "user-gear" },
            row.active ? { value: "deactivate", text: Texts.adminDeactivate, icon: "prohibit", danger: true }
                       : { value: "activate", text: Texts.adminActivate, icon: "user-check" }
        ]
        onSelected: value => {
            if (value === "user" || value === "admin")
                users.setAdmin(row.rowId, value === "admin");
            else
                users.setActive(row.rowId, value === "activate");
        }
    }

    InviteUserButton {
    }
}
