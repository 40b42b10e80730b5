import QtQuick
import Palvora.Forms
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The settings of the whole platform, and a message that shows whether its mail works.
AdminTextsForm {
    settings: SystemSettingsModel {}

    AppCard {
        width: parent.width
        padding: Theme.spaceL
        raised: false

        TestMailModel { id: mail }
        Column {
            width: parent.width
            spacing: Theme.spaceL

            FormTextField {
                width: parent.width
                field: mail.address
                label: Texts.adminTestEmailTo
                fill: Theme.field
                radius: Theme.radius
                fieldHeight: Theme.controlHeight
            }
            ErrorBanner {
                width: parent.width
                text: mail.error
            }
            AppButton {
                anchors.left: parent.left
                kind: AppButton.Neutral
                compact: true
                text: Texts.adminSendTestEmail
                busy: mail.busy
                onClicked: mail.send()
            }
        }
    }
}
