import QtQuick
import Palvora.Frames
import Palvora.Pages.Hosts
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PlainPage {
    id: page

    title: Texts.hosts_title

    readonly property real margin: Theme.wide ? Theme.spaceXxl : Theme.spaceL

    function openForm(file: string, values: var) {
        Modals.show(Qt.resolvedUrl(file), values, undefined);
    }

    HostsModel { id: hosts }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    PageHeading {
        id: heading
        x: page.margin
        y: Theme.spaceXl
        width: parent.width - 2 * x
        title: page.title

        AppButton {
            compact: true
            iconName: "user-plus"
            text: Theme.wide ? Texts.hosts_inviteTitle : Texts.commonAdd
            onClicked: page.openForm("InviteHostDialog.qml", {})
        }
    }
    Grid {
        id: counts
        anchors.top: heading.bottom
        anchors.topMargin: Theme.spaceL
        x: page.margin
        width: parent.width - 2 * x
        columns: page.width > 700 ? 4 : 2
        // In a low window the hosts themselves need the room.
        visible: page.height > (columns === 4 ? 480 : 640)
        height: visible ? implicitHeight : 0
        spacing: Theme.spaceM

        Repeater {
            model: hosts.counts
            StatCard {
                required property var modelData
                width: (counts.width - (counts.columns - 1) * counts.spacing) / counts.columns
                label: modelData.label
                value: modelData.value
            }
        }
    }
    Flow {
        id: filters
        anchors.top: counts.bottom
        anchors.topMargin: Theme.spaceL
        x: page.margin
        width: parent.width - 2 * x
        spacing: Theme.spaceS

        BoxedTextField {
            id: search
            width: 260
            iconName: "magnifying-glass"
            clearable: true
            placeholderText: Texts.hosts_searchHint
            onAccepted: hosts.find(text)
            onTextChanged: if (text === "") hosts.find("")
        }
        FilterButton {
            text: hosts.status === "" ? Texts.hosts_colStatus : hosts.statuses.find(one => one.value === hosts.status)?.text ?? ""
            active: hosts.status !== ""
            value: hosts.status
            entries: hosts.statuses
            onSelected: value => hosts.status = value
        }
        DateRangeFilter {
            range: hosts.range
            past: true
            onRangeChosen: range => hosts.setRange(range)
        }
        AppButton {
            compact: true
            height: search.height
            text: Texts.hosts_search
            onClicked: hosts.find(search.text)
        }
        AppButton {
            kind: AppButton.Text
            height: search.height
            visible: hosts.filtered
            text: Texts.hosts_clearFilters
            onClicked: {
                search.text = "";
                hosts.clearFilters();
            }
        }
    }
    PagedTable {
        anchors.top: filters.bottom
        anchors.topMargin: Theme.spaceL
        anchors.bottom: parent.bottom
        anchors.bottomMargin: page.margin
        x: page.margin
        width: parent.width - 2 * x
        focus: true
        list: hosts
        failedTitle: Texts.hosts_loadFailed
        emptyIcon: "users"
        emptyTitle: Texts.hosts_empty
        unmatchedTitle: Texts.hosts_noMatches
        columns: [
            TableColumn {
                title: Texts.hosts_colSl
                fixedWidth: 44
                inForm: false
                cell: AppText {
                    text: hosts.page * hosts.perPage + row.index + 1
                    soft: true
                    Accessible.ignored: true
                }
            },
            TableColumn {
                title: Texts.hosts_colName
                role: "name"
            },
            TableColumn {
                title: Texts.hosts_colEmail
                role: "email"
                share: 1.4
            },
            TableColumn {
                title: Texts.hosts_colCreated
                role: "created"
            },
            TableColumn {
                title: Texts.hosts_colStatus
                cell: AppBadge {
                    text: row.state
                    tone: ({ success: AppBadge.Success, danger: AppBadge.Danger, warning: AppBadge.Warning })[row.tone] ?? AppBadge.Neutral
                }
            },
            TableColumn {
                fixedWidth: 44
                cell: AnchoredMenuButton {
                    text: Texts.hosts_colAction
                    entries: row.invited ? [
                        { value: "resend", text: Texts.hosts_resend, icon: "paper-plane-tilt", enabled: !hosts.busy },
                        { value: "revoke", text: Texts.hosts_revoke, icon: "x-circle", danger: true, enabled: row.pending && !hosts.busy }
                    ] : [
                        { value: "edit", text: Texts.hosts_edit, icon: "pencil-simple" },
                        { value: "remove", text: Texts.hosts_deleteHost, icon: "trash", danger: true, enabled: !row.own && !hosts.busy }
                    ]
                    onSelected: value => {
                        if (value === "edit")
                            page.openForm("EditHostDialog.qml", { userId: row.userId, email: row.email, name: row.name, active: row.active, own: row.own });
                        else
                            hosts[value](row.key);
                    }
                }
            }
        ]
    }
}
