import QtQuick
import Palvora.Frames
import Palvora.Navigation
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The whole administration: a rail of sections and the open one; tabs in a narrow window.
PlainPage {
    id: page

    title: Theme.wide ? page.sections[page.open].text : Texts.adminTitle

    readonly property real margin: Theme.wide ? Theme.spaceXxl : Theme.spaceL
    readonly property var sections: [
        { text: Texts.adminDashboard, icon: "chart-line-up", file: "AdminDashboardSection" },
        { text: Texts.adminUsers, icon: "users", file: "AdminUsersSection" },
        { text: Texts.adminInvitations, icon: "envelope-simple", file: "AdminInvitationsSection" },
        { text: Texts.adminSsoClients, icon: "key", file: "AdminSsoClientsSection" },
        { text: Texts.adminAudit, icon: "list-checks", file: "AdminAuditSection" },
        { text: Texts.adminSystemSettings, icon: "gear-six", file: "AdminSettingsSection" },
        { text: Texts.adminAppUpdates, icon: "arrows-clockwise", file: "AdminAppUpdatesSection" }
    ]
    property int open: 0
    onOpenChanged: tabs.currentIndex = open

    // Another section takes the place of the present one, with what is typed there.
    function leave(go: var) {
        tabs.currentIndex = open;
        Modals.leave(section.item?.unsaved ?? false, go);
    }

    AdminHomeModel { id: home }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    Rectangle {
        id: rail
        anchors.left: parent.left
        width: Theme.wide ? 248 : 0
        height: parent.height
        visible: Theme.wide
        color: Theme.surface

        Rectangle {
            anchors.right: parent.right
            width: 1
            height: parent.height
            color: Theme.border
        }
        Column {
            anchors.left: parent.left
            anchors.right: parent.right
            anchors.top: parent.top
            anchors.margins: Theme.spaceM
            anchors.topMargin: Theme.spaceXl
            spacing: Theme.spaceXs

            AppText {
                width: parent.width
                leftPadding: Theme.spaceL
                rightPadding: Theme.spaceL
                bottomPadding: Theme.spaceM
                text: Texts.adminTitle
                font.pixelSize: Theme.titleSize
                font.weight: Font.DemiBold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            Repeater {
                model: page.sections
                AppListRow {
                    required property int index
                    required property var modelData
                    width: parent.width
                    text: modelData.text
                    iconName: modelData.icon
                    chosen: index === page.open
                    onClicked: page.leave(() => page.open = index)
                }
            }
        }
        AppListRow {
            anchors.left: parent.left
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: Theme.spaceM
            iconName: "arrow-left"
            text: Texts.adminBackToApp(home.appName)
            onClicked: page.leave(() => Navigator.go("/home"))
        }
    }
    Item {
        id: content
        anchors.left: rail.right
        anchors.right: parent.right
        anchors.top: parent.top
        anchors.bottom: parent.bottom
        anchors.margins: page.margin
        anchors.topMargin: Theme.spaceXl

        PageHeading {
            id: heading
            title: page.title

            AppIconButton {
                visible: !Theme.wide
                iconName: "house"
                text: Texts.adminBackToApp(home.appName)
                onClicked: page.leave(() => Navigator.go("/home"))
            }
        }
        AppTabs {
            id: tabs
            anchors.top: heading.bottom
            anchors.topMargin: Theme.spaceS
            width: parent.width
            visible: !Theme.wide
            labels: page.sections.map(one => one.text)
            onChosen: index => page.leave(() => page.open = index)
        }
        Loader {
            id: section
            anchors.top: tabs.visible ? tabs.bottom : heading.bottom
            anchors.topMargin: Theme.spaceL
            anchors.bottom: parent.bottom
            anchors.bottomMargin: item?.scrolls ? -page.margin : 0
            width: parent.width
            focus: true
            source: page.sections[page.open].file + ".qml"
        }
    }
}
