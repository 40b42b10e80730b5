import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

FormPage {
    id: page

    property alias token: model.token
    readonly property bool open: model.stage === DeclineInviteModel.Asking
                                 || model.stage === DeclineInviteModel.Working
    readonly property bool declined: model.stage === DeclineInviteModel.Done

    title: Texts.hosts_declineTitle
    titled: false
    logo: false
    framed: false

    DeclineInviteModel { id: model }

    Column {
        width: parent.width
        spacing: Theme.spaceM
        visible: page.open

        AppText {
            width: parent.width
            text: Texts.hosts_declineTitle
            font.pixelSize: Theme.headingSize
            font.weight: Font.Bold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppText {
            width: parent.width
            bottomPadding: Theme.spaceM
            text: Texts.hosts_declineBody
            soft: true
            lineHeight: Theme.lineHeight
        }
        FormActions {
            width: parent.width
            kind: AppButton.Danger
            text: Texts.hosts_declineAction
            busy: model.stage === DeclineInviteModel.Working
            onAccepted: model.decline()
            onCancelled: Navigator.go("/login")
        }
    }
    FormNotice {
        visible: !page.open
        iconName: page.declined ? "check-circle" : "link-break"
        tint: page.declined ? Theme.success : Theme.error
        title: page.declined ? Texts.hosts_declined : Texts.hosts_declineFailed
        action: Texts.authBackToLogin
        onChosen: Navigator.go("/login")
    }
}
