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
    Shelf {
        name: "FilterButton, AppChip, AppPager"
        FilterButton { iconName: "calendar-blank"; text: Texts.dateRange_title }
        FilterButton {
            readonly property var roles: [{ value: "all", text: Texts.commonAll }, { value: "host", text: Texts.report_colHost }]
            value: "all"
            text: active ? roles.find(role => role.value === value).text : Texts.meetings_myRole
            active: value !== "all"
            entries: roles
            onSelected: chosen => value = chosen
        }
        AppChip { several: true; chosen: true; text: Texts.home_recording; onClicked: chosen = !chosen }
        AppChip { several: true; text: Texts.meetings_transcript; onClicked: chosen = !chosen }
        AppPager {
            width: page.width
            page: 1
            pageSize: 10
            total: 1234
            onPageChosen: chosen => page = chosen
            onSizeChosen: size => { page = 0; pageSize = size; }
        }
    }
    Shelf {
        name: "OutsideText, EmojiText"
        OutsideText { width: Math.min(implicitWidth, 220); written: "annual\u202Efdp.exe\nwith a second line and no end" }
        EmojiText { text: "❤️" }
        EmojiText { text: "👏"; size: 34 }
    }
    Shelf {
        name: "RowsView"
        AppCard {
            width: Math.min(page.width, 460)
            height: 420
            padding: 0
            RowsView {
                anchors.fill: parent
                sectionRole: "day"
                hasMore: true
                onMoreWanted: loadingMore = true
                model: ListModel {
                    ListElement { name: "Weekly planning"; time: "9:00"; day: "Today" }
                    ListElement { name: "مراجعة"; time: "14:30"; day: "Today" }
                    ListElement { name: "Interview"; time: "10:00"; day: "Tomorrow" }
                }
                delegate: AppListRow {
                    required property string name
                    required property string time
                    width: ListView.view.width
                    text: name
                    subtitle: time
                    iconName: "calendar-blank"
                }
            }
        }
    }
}
