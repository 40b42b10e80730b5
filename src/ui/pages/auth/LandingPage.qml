import QtQuick
import Palvora.Forms
import Palvora.Frames
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The first page of a large window: join a meeting, or sign in.
PlainPage {
    id: page

    title: Window.window?.title ?? ""

    readonly property bool wide: Theme.wide

    component Ways: Column {
        id: ways

        spacing: Theme.spaceM

        FormButton {
            width: parent.width
            focus: true
            text: Texts.landingJoinAMeeting
            onClicked: Navigator.push("/guest-join")
        }
        FormButton {
            kind: AppButton.Neutral
            width: parent.width
            text: Texts.authSignIn
            onClicked: Navigator.push("/login")
        }
    }

    AppVersionModel { id: app }

    Rectangle {
        anchors.fill: parent
        color: page.wide ? Theme.page : Theme.surface
    }
    Rectangle {
        anchors.centerIn: parent
        width: 420
        height: card.height + 72
        visible: page.wide
        radius: 24
        color: Theme.surface

        Shadow { radius: parent.radius; spread: 20; color: Qt.alpha(Theme.text, 0.06) }
        Column {
            id: card
            x: 28
            y: 36
            width: parent.width - 56
            spacing: Theme.spaceXxl

            Picture {
                anchors.horizontalCenter: parent.horizontalCenter
                asset: "assets/brand/logomark.svg"
                height: 88
            }
            Ways {
                width: parent.width
                focus: page.wide
            }
            AppText {
                width: parent.width
                text: Texts.landingVersion(app.version !== "" ? app.version.split("+")[0] : "1.1.0")
                soft: true
                font.pixelSize: Theme.captionSize
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    Column {
        id: low

        anchors.horizontalCenter: parent.horizontalCenter
        y: 24
        width: Math.min(parent.width - 48, 560)
        spacing: Theme.spaceXl
        visible: !page.wide

        Picture {
            id: logo
            anchors.horizontalCenter: parent.horizontalCenter
            asset: "assets/brand/hlogo.svg"
            height: 44
        }
        Rectangle {
            id: blurb
            width: parent.width
            height: words.height + 32
            radius: Theme.radiusCard
            color: Theme.field

            AppText {
                id: words
                x: 16
                y: 16
                width: parent.width - 32
                text: Texts.landingBlurb
                soft: true
                lineHeight: Theme.lineHeight
            }
        }
        Picture {
            width: parent.width
            // All the room that the others leave.
            height: Math.max(0, page.height - logo.height - blurb.height - buttons.height - 4 * 24 - 24)
            asset: "assets/brand/landing_illustration.svg"
        }
        Ways {
            id: buttons
            width: parent.width
        }
    }
}
