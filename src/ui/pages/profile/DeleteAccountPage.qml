import QtQuick
import Palvora.Forms
import Palvora.Pages.Profile
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

ProfileForm {
    id: page

    title: Texts.deleteAccountTitle
    closable: !model.busy

    function confirm() {
        Modals.confirm({
            title: Texts.deleteAccountConfirmTitle,
            body: Texts.deleteAccountConfirmBody,
            confirmLabel: Texts.deleteAccountAction,
            kind: AppModalKind.Destructive
        }, confirmed => {
            if (confirmed === true)
                model.remove();
        });
    }

    DeleteAccountModel { id: model }

    form: Column {
        width: parent ? parent.width : 0
        spacing: Theme.spaceXl

        Rectangle {
            width: parent.width
            height: warning.height + 32
            radius: Theme.radiusCard
            color: Theme.errorSoft

            Icon {
                id: sign
                anchors.left: parent.left
                anchors.leftMargin: Theme.spaceL
                y: 16
                name: "warning-circle"
                color: Theme.error
            }
            Column {
                id: warning
                anchors.left: sign.right
                anchors.leftMargin: Theme.spaceM
                anchors.right: parent.right
                anchors.rightMargin: Theme.spaceL
                y: 16
                spacing: Theme.spaceXs

                AppText {
                    width: parent.width
                    text: Texts.deleteAccountWarningTitle
                    font.weight: Font.DemiBold
                }
                AppText {
                    width: parent.width
                    text: Texts.deleteAccountWarningBody
                    lineHeight: 1.35
                }
            }
        }
        Column {
            width: parent.width
            spacing: Theme.spaceM

            AppText {
                width: parent.width
                text: Texts.deleteAccountWhatHappens
                font.weight: Font.DemiBold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            Repeater {
                model: [
                    Texts.deleteAccountBulletOwnedData,
                    Texts.deleteAccountBulletSharedData,
                    Texts.deleteAccountBulletSignedOut
                ]

                BulletLine {}
            }
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        FormActions {
            width: parent.width
            kind: AppButton.Danger
            busy: model.busy
            text: Texts.deleteAccountAction
            onAccepted: page.confirm()
            onCancelled: page.leave()
        }
    }
}
