import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What one agrees to by joining, with its two links among the words.
Flow {
    id: line

    signal termsChosen()
    signal privacyChosen()

    spacing: Theme.spaceXs
    Accessible.role: Accessible.StaticText
    Accessible.name: Texts.meeting_joinTermsPrefix + Texts.authTermsAndConditions + Texts.authTermsAnd + Texts.footer_privacyPolicy

    component Word: AppText {
        required property string modelData

        text: modelData
        soft: true
        font.pixelSize: Theme.smallSize
    }

    Repeater {
        model: Texts.meeting_joinTermsPrefix.trim().split(" ")
        Word {}
    }
    AppLink {
        text: Texts.authTermsAndConditions
        font.pixelSize: Theme.smallSize
        onClicked: line.termsChosen()
    }
    Repeater {
        model: Texts.authTermsAnd.trim().split(" ")
        Word {}
    }
    AppLink {
        text: Texts.footer_privacyPolicy
        font.pixelSize: Theme.smallSize
        onClicked: line.privacyChosen()
    }
}
