import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Tables and lists, with more rows than anybody has.
Column {
    id: page

    spacing: 36

    readonly property ListModel people: ListModel {
        dynamicRoles: false
        Component.onCompleted: {
            const names = ["Amina Rahman", "محمد علي", "Zoë Öberg", "Li Wei", "Ágnes Nagy", "рита", "<b>Bo</b>"];
            const rows = [];
            for (let i = 1; i <= 10000; ++i)
                rows.push({ number: i, name: names[i % 7] + " " + i, email: "person" + i + "@example.org",
                            created: "2026-0" + (1 + i % 9) + "-12", minutes: i * 37 % 181, active: i % 3 !== 0 });
            append(rows);
        }
    }
    readonly property list<TableColumn> columns: [
        TableColumn { title: Texts.hosts_colName; role: "name"; share: 2; sortable: true },
        TableColumn { title: Texts.hosts_colEmail; role: "email"; share: 2; minimumWidth: 180 },
        TableColumn { title: Texts.hosts_colCreated; role: "created"; sortable: true },
        TableColumn { title: Texts.meeting_duration; role: "minutes"; fixedWidth: 100; sortable: true },
        TableColumn {
            title: Texts.hosts_colStatus
            fixedWidth: 120
            cell: AppBadge {
                text: row.active ? Texts.adminActive : Texts.hosts_statusPending
                tone: row.active ? AppBadge.Success : AppBadge.Warning
            }
        },
        TableColumn {
            fixedWidth: 36
            cell: AnchoredMenuButton { entries: [{ value: row.name, text: Texts.hosts_edit, icon: "pencil-simple" }] }
        }
    ]

    Shelf {
        name: "AppTable"
        AppCard {
            width: page.width
            height: 420
            padding: Theme.spaceS
            AppTable {
                anchors.fill: parent
                model: page.people
                columns: page.columns
                interactive: true
                onChosen: row => Toasts.show(row.name)
            }
        }
        AppCard {
            width: Math.min(page.width, 380)
            height: 420
            padding: 0
            AppTable {
                anchors.fill: parent
                model: page.people
                columns: page.columns
            }
        }
    }
}
