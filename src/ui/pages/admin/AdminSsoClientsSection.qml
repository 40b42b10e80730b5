import QtQuick
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The portals whose users may come over without signing in again.
AdminTableSection {
    id: section

    function edit(values: var) {
        Modals.show(Qt.resolvedUrl("SsoClientDialog.qml"), values, undefined);
    }

    list: AdminSsoClientsModel { id: clients }
    columns: [
        TableColumn {
            title: Texts.adminClientName
            role: "name"
            share: 1.2
        },
        TableColumn {
            title: Texts.adminClientKey
            role: "clientKey"
        },
        TableColumn {
            title: Texts.adminAllowedIpsShort
            role: "allowed"
            share: 1.2
        },
        TableColumn {
            title: Texts.adminColSecret
            cell: OutsideText {
                width: room
                written: row.hasSecret ? row.secret : Texts.adminNoSecretWarning
                color: row.hasSecret ? Theme.text : Theme.error
            }
        },
        TableColumn {
            title: Texts.adminColStatus
            share: 0.8
            cell: AppBadge {
                text: row.state
                tone: row.active ? AppBadge.Success : AppBadge.Neutral
            }
        }
    ]
    actions: AnchoredMenuButton {
        text: Texts.adminColActions
        entries: [
            { value: "edit", text: Texts.adminEditClient, icon: "pencil-simple" },
            { value: "remove", text: Texts.commonDelete, icon: "trash", danger: true }
        ]
        onSelected: value => {
            if (value === "edit")
                section.edit({ clientId: row.rowId, clientKey: row.clientKey, name: row.name,
                               allowedIps: row.allowedIps, active: row.active, secretSource: row.secret });
            else
                clients.remove(row.rowId, row.name);
        }
    }

    AppButton {
        height: parent.height
        compact: true
        iconName: "plus"
        text: Theme.wide ? Texts.adminAddClient : Texts.commonAdd
        onClicked: section.edit({})
    }
}
