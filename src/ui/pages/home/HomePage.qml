import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Pages.Home
import Palvora.Texts
import Palvora.Theme

PlainPage {
    id: page

    title: Texts.navHome

    HomeModel { id: overview }
    HomeActions { id: homeActions }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    Loader {
        anchors.fill: parent
        focus: true
        sourceComponent: Theme.wide ? wide : narrow
    }
    Component {
        id: wide
        PageScroll {
            id: view

            contentHeight: content.height + 2 * content.y

            Column {
                id: content
                x: (parent.width - width) / 2
                y: Theme.spaceXxl
                width: Math.min(1052, view.width - 2 * Theme.spaceXxl)
                spacing: Theme.spacePage

                HomeHero {
                    width: parent.width
                    home: overview
                }
                HomeTiles {
                    anchors.horizontalCenter: parent.horizontalCenter
                    home: overview
                    actions: homeActions
                }
                UpcomingMeetings {
                    width: parent.width
                    home: overview
                    actions: homeActions
                }
            }
        }
    }
    Component {
        id: narrow
        NarrowHome {
            home: overview
            actions: homeActions
        }
    }
}
