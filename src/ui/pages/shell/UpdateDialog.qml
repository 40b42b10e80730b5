import QtQuick
import Palvora.Pages.Shell
import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    required property bool mandatory

    readonly property Item later: AppModalSecondaryButton {
        text: Texts.commonLater
        onClicked: choice.later()
    }
    readonly property Item update: AppModalPrimaryButton {
        focus: true
        text: Texts.update_now
        onClicked: choice.update()
    }

    title: mandatory ? Texts.update_requiredTitle : Texts.update_availableTitle
    body: mandatory ? Texts.update_requiredBody(choice.appName)
        : choice.version !== "" ? Texts.update_availableBody(choice.appName, choice.version)
        : Texts.update_availableBodyNoVersion(choice.appName)
    closable: !mandatory
    unasked: true
    actions: mandatory ? [update] : [later, update]

    UpdateChoice {
        id: choice
        onFinished: dialog.finished(true)
        onCouldNotStart: Toasts.show(Texts.home_actionFailed)
    }
}
