import QtQuick
import Palvora.Forms
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    required property string planName
    required property int hosts
    required property string periodEnd

    title: Texts.manage_unsubscribeDialogTitle(planName)
    body: Texts.manage_unsubscribeDialogBody(periodEnd)

    LessPlanModel {
        id: model
        onFinished: dialog.finished(true)
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL

        ErrorBanner {
            width: parent.width
            text: model.error
        }
        FormActions {
            width: parent.width
            kind: AppButton.Danger
            text: Texts.manage_unsubscribe
            cancelText: Texts.manage_keepPlan
            busy: model.busy
            cancel.focus: true
            onAccepted: model.unsubscribe()
            onCancelled: dialog.finished(undefined)
        }
    }
}
