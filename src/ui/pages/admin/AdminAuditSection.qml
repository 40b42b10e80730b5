import QtQuick
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Widgets

// Who came through single sign-on, and who was sent away.
AdminTableSection {
    list: AdminAuditModel {}
    columns: [
        TableColumn {
            title: Texts.adminColTime
            role: "time"
            share: 1.3
        },
        TableColumn {
            title: Texts.adminColEvent
            role: "event"
            share: 1.3
        },
        TableColumn {
            title: Texts.adminColUser
            role: "user"
            share: 1.3
        },
        TableColumn {
            title: Texts.adminColIp
            role: "ip"
        },
        TableColumn {
            title: Texts.adminColResult
            role: "result"
            share: 0.8
        },
        TableColumn {
            title: Texts.adminColDetail
            role: "detail"
            share: 1.5
        }
    ]
}
