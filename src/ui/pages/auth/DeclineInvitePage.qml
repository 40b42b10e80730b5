import QtQuick
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AuthPageShell {
    id: page

    property alias token: model.token
    readonly property bool open: model.stage === DeclineInviteModel.Asking
                                 || model.stage === DeclineInviteModel.Working

    logo: false
    framed: false

    DeclineInviteModel { id: model }

    Column {
        width: parent.width
        spacing: 12

        AppText {
            width: parent.width
            text: page.open ? Texts.hosts_declineTitle
                : model.stage === DeclineInviteModel.Done ? Texts.hosts_declined : Texts.hosts_declineFailed
            font.pixelSize: Theme.headingSize
            font.weight: Font.Bold
            Accessible.role: Accessible.Heading
        }
        AppText {
            width: parent.width
            visible: model.stage !== DeclineInviteModel.Failed
            text: page.open ? Texts.hosts_declineBody : Texts.hosts_declinedBody
            soft: true
            lineHeight: Theme.lineHeight
        }
        Item {
            width: parent.width
            height: decline.height + 12
            visible: page.open

            AppButton {
                id: decline
                anchors.right: parent.right
                anchors.bottom: parent.bottom
                kind: AppButton.Danger
                radius: Theme.radiusCard
                font.pixelSize: Theme.bodySize
                text: Texts.hosts_declineAction
                busy: model.stage === DeclineInviteModel.Working
                onClicked: model.decline()
            }
        }
    }
}
