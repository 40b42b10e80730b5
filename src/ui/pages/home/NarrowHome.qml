import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Navigation
import Palvora.Pages.Home
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Home in a narrow window: who one is, three large buttons, the next meetings as cards.
FocusScope {
    id: view

    required property HomeModel home
    required property HomeActions actions

    focus: true

    Rectangle {
        id: head
        width: parent.width
        height: 88
        color: Theme.surface

        UserAvatar {
            id: avatar
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceXl
            anchors.verticalCenter: parent.verticalCenter
            radius: 28
            initials: view.home.initials
            pictureUrl: view.home.pictureUrl
        }
        Column {
            anchors.left: avatar.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: more.left
            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXs

            AppText {
                width: parent.width
                text: Texts.navHome
                font.pixelSize: Theme.headingSize
                font.weight: Font.Bold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            AppText {
                width: parent.width
                text: view.home.today
                soft: true
            }
        }
        AnchoredMenuButton {
            id: more
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceL
            anchors.verticalCenter: parent.verticalCenter
            iconName: "home/more_circle"
            iconSize: 28
            entries: [
                { value: "room", text: Texts.home_meetingWithPersonalId, icon: "identification-badge" },
                { value: "scan", text: Texts.home_scanQrCode, icon: "qr-code" }
            ]
            onSelected: value => {
                if (value === "scan")
                    view.actions.scanQrCode();
                else
                    sheet.open();
            }
        }
        AppDivider {
            anchors.bottom: parent.bottom
            width: parent.width
        }
    }
    PersonalRoomSheet {
        id: sheet
        home: view.home
        actions: view.actions
    }
    PageScroll {
        id: scroll
        anchors.top: head.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        clip: true
        contentHeight: content.height + content.y + Theme.spaceXl

        Column {
            id: content
            x: (parent.width - width) / 2
            y: Theme.spaceXxl
            width: Math.min(parent.width - 2 * Theme.spaceXl, 560)
            spacing: Theme.spaceXxl

            Row {
                width: parent.width
                spacing: Theme.spaceS

                component Tile: HomeTile {
                    width: (content.width - 2 * Theme.spaceS) / 3
                    size: 56
                    textSize: Theme.smallSize
                }
                Tile {
                    iconName: "video-camera-fill"
                    tint: Theme.tileBlue
                    text: Texts.meeting_startMeeting
                    onClicked: view.actions.startPersonalRoom()
                }
                Tile {
                    iconName: "sign-in"
                    tint: Theme.tileGreen
                    text: Texts.commonJoin
                    onClicked: view.actions.openJoin()
                }
                Tile {
                    iconName: "calendar-plus"
                    tint: Theme.tilePurple
                    text: Texts.home_scheduleShort
                    onClicked: view.actions.scheduleMeeting()
                }
            }
            Column {
                width: parent.width
                spacing: Theme.spaceM
                Unasked.rows: view.home.rows
                Unasked.keys: false

                Item {
                    width: parent.width
                    height: all.height

                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        anchors.left: parent.left
                        text: Texts.home_upcomingMeeting
                        soft: true
                        font.pixelSize: Theme.smallSize
                        font.weight: Font.DemiBold
                        Accessible.role: Accessible.Heading
                        Accessible.name: text
                    }
                    AppLink {
                        id: all
                        anchors.right: parent.right
                        text: Texts.home_seeAll
                        onClicked: Navigator.goBranch(1)
                    }
                }
                Repeater {
                    model: view.home.rows
                    MeetingCard {
                        width: parent.width
                        actions: view.actions
                    }
                }
                Loader {
                    width: parent.width
                    active: view.home.rows.count === 0
                    sourceComponent: view.home.failed ? failed : view.home.loading ? loading : nothing
                }
            }
        }
    }
    Component {
        id: loading
        Item {
            height: 70
            Spinner {
                anchors.centerIn: parent
                size: 22
            }
        }
    }
    Component {
        id: failed
        ErrorStateView {
            title: view.home.failure
            actionLabel: Texts.commonRetry
            onAction: view.home.reload()
        }
    }
    Component {
        id: nothing
        AppText {
            topPadding: Theme.spaceXl
            bottomPadding: Theme.spaceXl
            text: Texts.dash_noUpcoming
            soft: true
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
