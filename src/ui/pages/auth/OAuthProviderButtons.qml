import QtQuick
import Palvora.Forms
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Other services whose account will do. Takes no room when none is offered.
Column {
    id: buttons

    property alias gap: buttons.spacing
    readonly property alias running: model.running

    spacing: Theme.spaceLl
    visible: model.googleOffered

    ProviderButtonsModel { id: model }

    LabelledDivider {
        width: parent.width
        text: Texts.authOrContinueWith
    }
    AppButton {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width, Math.max(160, implicitWidth))
        height: 48
        kind: AppButton.Neutral
        radius: Theme.radiusCard
        font.pixelSize: Theme.bodySize
        font.weight: Font.Medium
        iconName: "auth/google"
        text: Texts.authProviderGoogle
        busy: model.running
        Accessible.name: Texts.authContinueWithGoogle
        onClicked: model.signInWithGoogle()

        AppToolTip {
            text: Texts.authContinueWithGoogle
            visible: parent.explained
        }
    }
    // The browser does not say when its page is closed.
    AppLink {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: model.running
        text: Texts.commonCancel
        onClicked: model.cancel()
    }
}
