import QtQuick
import Palvora.Pages.Home
import Palvora.Theme
import Palvora.Widgets

// The brand's picture with the time of day.
Item {
    id: hero

    required property HomeModel home

    implicitHeight: 138
    Accessible.role: Accessible.StaticText
    Accessible.name: hero.home.clock + " " + hero.home.halfOfDay + ", " + hero.home.date

    Picture {
        anchors.fill: parent
        asset: "assets/brand/home_hero.svg"
        sourceSize: Qt.size(1200, 300)
        fillMode: Image.PreserveAspectCrop
    }
    // Rounds the picture's corners: a frame in the colour of the page.
    Rectangle {
        anchors.fill: parent
        anchors.margins: -border.width
        radius: 28 + border.width
        color: "transparent"
        border.width: Theme.spaceM
        border.color: Theme.page
    }
    Column {
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceXxl
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.spaceXs

        Row {
            id: time
            anchors.right: parent.right
            spacing: Theme.spaceS

            AppText {
                id: clock
                text: hero.home.clock
                color: Theme.colorInk
                font.pixelSize: 48
                font.weight: Font.DemiBold
            }
            AppText {
                anchors.baseline: clock.baseline
                text: hero.home.halfOfDay
                color: Theme.colorInk
                font.pixelSize: Theme.headingSize
            }
        }
        AppText {
            anchors.right: parent.right
            text: hero.home.date
            color: Theme.colorInk
            font.pixelSize: Theme.labelSize
        }
    }
}
